using System.Numerics;
using Engine;
using Game.Match;
using Game.Player.Movement;

namespace Game.Player;

/// <summary>
/// Validates the movement of another device's player, by that device's clock. So interruptions and latency make no difference: the
/// player must have been able to walk from each known position to each other one in the time between them.
/// </summary>
public sealed class Whereabouts
{
    /// <summary>
    /// Units per second of the fastest player on stairs, and units on top of that, since a step lifts players at once. Falling isn't
    /// limited.
    /// </summary>
    const float Fastest = 13, AtOnce = 3.25f;

    /// <summary>Units around a spawn point where a life may begin, and around a door that a player may have gone through.</summary>
    const float AroundSpawn = 4, AroundDoor = 12;

    const int MostKnown = 64;

    /// <summary>New lives that may begin at first: this device may have joined after a death and the start of a round.</summary>
    const int MostExpected = 2;

    readonly List<(double Time, Vector3 Place)> known = new(MostKnown);
    int life, expected = MostExpected;

    /// <summary>A reliable sample has arrived. Until then anything is possible.</summary>
    public bool IsConfirmed { get; private set; }

    /// <summary>From one point to another without the way between them, as through the door of a watch tower.</summary>
    public static List<(Vector3 From, Vector3 To)> Shortcuts => shortcuts.Value;
    static readonly PerWorld<List<(Vector3, Vector3)>> shortcuts = new(static () => []);

    /// <summary>Time of the latest reliable sample, by the player's clock.</summary>
    public double Time { get; private set; }

    /// <summary>The player has died, or a round begins: the next life may begin at any spawn point.</summary>
    public void ExpectLife() => expected = Math.Min(MostExpected, expected + 1);

    // ---- samples ----

    /// <summary>Unreliable samples of other lives are ignored.</summary>
    internal bool IsIn(int otherLife) => !IsConfirmed || otherLife == life;

    /// <summary>The newest sample, unreliable.</summary>
    internal bool Follow(in Sample sample)
    {
        if (sample.Life != life) known.Clear();
        life = sample.Life;
        return Accept(sample.Time, sample.Place);
    }

    /// <summary>A reliable sample. It may begin a life, and may be older than the newest.</summary>
    /// <returns>Why it is rejected, or null.</returns>
    internal string? Confirm(in Sample sample, bool wasAlive, out bool beginsLife)
    {
        Time = sample.Time;
        beginsLife = !IsConfirmed || sample.Life != life;
        if (beginsLife && IsConfirmed)
        {
            bool isExpected = expected > 0 && IsSpawnPoint(sample.Place);
            if (!isExpected && !(wasAlive && CanBe(Time, sample.Place))) return $"unexpected life ({expected} expected)";
            expected = Math.Max(0, expected - 1);
        }
        if (beginsLife) known.Clear();
        (life, IsConfirmed) = (sample.Life, true);
        return Accept(Time, sample.Place) ? null : "too fast";
    }

    static bool IsSpawnPoint(Vector3 place)
    {
        if (GameManager.Instance?.Plan is not { } plan) return true;
        return IsNear(plan.FreeSpawns) || IsNear(plan.TeamOneSpawns) || IsNear(plan.TeamTwoSpawns);

        bool IsNear(Vector3[] points)
        {
            foreach (var point in points) if (Vector3.Distance(point, place) <= AroundSpawn) return true;
            return false;
        }
    }

    bool Accept(double time, Vector3 place)
    {
        if (!CanBe(time, place)) return false;
        int at = known.Count;
        while (at > 0 && known[at - 1].Time > time) at--;
        known.Insert(at, (time, place));
        if (known.Count == MostKnown) known.RemoveAt(0);
        return true;
    }

    bool CanBe(double time, Vector3 place)
    {
        foreach (var (when, where) in known)
        {
            float reach = AtOnce + Fastest * (float)Math.Abs(time - when);
            if (when <= time ? !IsWithin(reach, where, place) : !IsWithin(reach, place, where)) return false;
        }
        return true;
    }

    static bool IsWithin(float reach, Vector3 from, Vector3 to)
    {
        if (Distance(from, to) <= reach) return true;
        foreach (var way in Shortcuts) if (Math.Max(0, Distance(from, way.From) - AroundDoor) + Distance(way.To, to) <= reach) return true;
        return false;
    }

    static float Distance(Vector3 from, Vector3 to)
    {
        var way = to - from;
        return (way with { Y = Math.Max(0, way.Y) }).Length();
    }

    // ---- as a target ----

    const float LooksASecond = 4;

    readonly Vector3[] shown = new Vector3[(int)(1.5f * FairPlay.Patience * LooksASecond)];
    bool isShown;

    /// <summary>Call it each frame with the position at which this device shows the player.</summary>
    internal void See(Vector3 place, double now)
    {
        if (!isShown) Array.Fill(shown, place);
        isShown = true;
        shown[(int)(now * LooksASecond) % shown.Length] = place;
    }

    /// <summary>This device has shown the player so near to the point in the last seconds, or hasn't seen them yet.</summary>
    public bool WasWithin(float reach, Vector3 of)
    {
        foreach (var place in shown) if (Vector3.Distance(place, of) <= reach) return true;
        return !isShown;
    }
}
