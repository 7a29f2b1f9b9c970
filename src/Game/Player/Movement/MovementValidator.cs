using System.Numerics;
using Engine;
using Game.Match;

namespace Game.Player.Movement;

/// <summary>
/// Validates the movement of a remote player by that device's clock, so latency and interruptions don't matter. The player must have been
/// able to walk between any two known positions in the time between them.
/// </summary>
public sealed class MovementValidator
{
    /// <summary>
    /// Speed limit in units per second, for the fastest player on stairs, and a tolerance in units, since steps lift players instantly and
    /// players push each other aside. Falling isn't limited.
    /// </summary>
    const float MaxSpeed = 13, Tolerance = 4;

    /// <summary>Radius in units around a spawn point where a life may start, and around a door that a player may have used.</summary>
    const float SpawnRadius = 4, DoorRadius = 12;

    /// <summary>Number of accepted positions that are kept.</summary>
    const int MaxAccepted = 64;

    /// <summary>Maximum number of pending respawns. A device may join after both a death and a round start.</summary>
    const int MaxExpectedLives = 2;

    readonly List<(double Time, Vector3 Position)> accepted = new(MaxAccepted);
    int life, expectedLives = MaxExpectedLives;

    /// <summary>Smallest difference between this device's clock and the player's in the current life: that of the fastest sample.</summary>
    double clockDifference = double.MaxValue;

    /// <summary>True once a reliable sample has arrived. Until then, every position is accepted.</summary>
    public bool HasReliableSample { get; private set; }

    /// <summary>Pairs of points between which players can teleport, such as the doors of a watch tower.</summary>
    public static List<(Vector3 From, Vector3 To)> Shortcuts => shortcuts.Value;
    static readonly PerWorld<List<(Vector3, Vector3)>> shortcuts = new(static () => []);

    /// <summary>Time of the latest reliable sample, by the player's clock.</summary>
    public double Time { get; private set; }

    /// <summary>Allows the next life to start at any spawn point, after a death or a round start.</summary>
    public void ExpectNewLife() => expectedLives = Math.Min(MaxExpectedLives, expectedLives + 1);

    // ---- samples ----

    /// <summary>True if an unreliable sample belongs to the current life. Others are ignored.</summary>
    internal bool IsCurrentLife(int otherLife) => !HasReliableSample || otherLife == life;

    /// <summary>Validates the newest unreliable sample.</summary>
    internal bool AcceptUnreliable(in MovementState sample)
    {
        if (sample.Life != life) BeginLife();
        life = sample.Life;
        return Accept(sample.Time, sample.Position);
    }

    /// <summary>Validates a reliable sample. It may start a life, and may be older than the newest one.</summary>
    /// <returns>Reason for the rejection, or null.</returns>
    internal string? AcceptReliable(in MovementState sample, bool wasAlive, out bool beginsLife)
    {
        Time = sample.Time;
        beginsLife = !HasReliableSample || sample.Life != life;
        if (beginsLife && HasReliableSample)
        {
            bool isExpected = expectedLives > 0 && IsSpawnPoint(sample.Position);
            if (!isExpected && !(wasAlive && IsReachable(Time, sample.Position))) return $"unexpected life ({expectedLives} expected)";
            expectedLives = Math.Max(0, expectedLives - 1);
        }
        if (beginsLife) BeginLife();
        (life, HasReliableSample) = (sample.Life, true);
        return Accept(Time, sample.Position) ? null : "too fast";
    }

    void BeginLife()
    {
        accepted.Clear();
        clockDifference = double.MaxValue;
    }

    static bool IsSpawnPoint(Vector3 position)
    {
        if (GameManager.Instance?.Plan is not { } plan) return true;
        return IsNear(plan.FreeSpawns) || IsNear(plan.TeamOneSpawns) || IsNear(plan.TeamTwoSpawns);

        bool IsNear(Vector3[] points)
        {
            foreach (var point in points) if (Vector3.Distance(point, position) <= SpawnRadius) return true;
            return false;
        }
    }

    bool Accept(double time, Vector3 position)
    {
        if (!IsReachable(time, position)) return false;
        int index = accepted.Count;
        while (index > 0 && accepted[index - 1].Time > time) index--;
        accepted.Insert(index, (time, position));
        clockDifference = Math.Min(clockDifference, World.Current.RealTime - time);
        if (accepted.Count == MaxAccepted) accepted.RemoveAt(0);
        return true;
    }

    bool IsReachable(double time, Vector3 position)
    {
        foreach (var (knownTime, known) in accepted)
        {
            float distance = Tolerance + MaxSpeed * (float)Math.Abs(time - knownTime);
            if (knownTime <= time ? !IsWithin(distance, known, position) : !IsWithin(distance, position, known)) return false;
        }
        return true;
    }

    /// <summary>True if a player can get from one point to the other within this distance, directly or through a shortcut.</summary>
    static bool IsWithin(float distance, Vector3 from, Vector3 to)
    {
        if (WalkingDistance(from, to) <= distance) return true;
        foreach (var (entrance, exit) in Shortcuts)
            if (Math.Max(0, WalkingDistance(from, entrance) - DoorRadius) + WalkingDistance(exit, to) <= distance) return true;
        return false;
    }

    /// <summary>Distance without height differences downwards, since falling isn't limited.</summary>
    static float WalkingDistance(Vector3 from, Vector3 to)
    {
        var offset = to - from;
        return (offset with { Y = Math.Max(0, offset.Y) }).Length();
    }

    // ---- hits on the player ----

    const float ShownPerSecond = 4;

    readonly Vector3[] shown = new Vector3[(int)(1.5f * FairPlay.MaxInterruption * ShownPerSecond)];
    bool wasShown;

    /// <summary>Call it each frame with the position at which this device shows the player.</summary>
    internal void RecordShownPosition(Vector3 position, double now)
    {
        if (!wasShown) Array.Fill(shown, position);
        wasShown = true;
        shown[(int)(now * ShownPerSecond) % shown.Length] = position;
    }

    /// <summary>
    /// True if the player was within this distance of the point in the last seconds, or if this device hasn't shown them yet. During an
    /// interruption, other devices may have hit them where this device never showed them.
    /// </summary>
    public bool WasWithin(float distance, Vector3 point)
    {
        // After an interruption, samples arrive late, and the player has moved on since the newest one.
        if (accepted.Count > 0) distance += MaxSpeed * (float)(World.Current.RealTime - clockDifference - accepted[^1].Time);
        for (int i = 0; i < accepted.Count; i++)
        {
            var (time, position) = accepted[i];
            var (earlier, before) = accepted[Math.Max(0, i - 1)];
            // Between two samples, the player can have taken a detour past the point.
            float detour = Vector3.Distance(before, point) + Vector3.Distance(point, position);
            if (detour <= 2 * distance + MaxSpeed * (float)(time - earlier)) return true;
        }
        foreach (var position in shown) if (Vector3.Distance(position, point) <= distance) return true;
        return !wasShown;
    }
}
