using System.Numerics;
using Engine;
using Network;

namespace Simulation;

enum MatchPhase { None, Joining, FreezeTime, Playing, Intermission }

/// <summary>State of the game on one device at one moment, with the history that the invariants need.</summary>
sealed class DeviceView
{
    public required MatchView AllDevices { get; init; }
    public required Device Device { get; init; }
    public required World World { get; init; }

    /// <summary>The previous check of the same client.</summary>
    public required DeviceView? Before { get; set; }

    /// <summary>Seconds of undisturbed play on this device, without pauses of a single-player match.</summary>
    public double Time { get; init; }

    // ---- the room ----

    /// <summary>Null outside a room.</summary>
    public Room? Room { get; init; }
    public int Me { get; init; }
    public bool IsHost { get; init; }
    public bool IsRoomPlaying { get; init; }
    public int Members { get; init; }

    // ---- the match ----

    /// <summary>Identifies the match; null outside an arena.</summary>
    public object? Match { get; init; }
    public string Mode { get; init; } = "";
    public MatchPhase Phase { get; set; }

    /// <summary>Number of the round, from 0. An intermission belongs to the round before it.</summary>
    public int Round { get; set; }
    public RoundKey RoundKey { get; set; }
    public int SecondsLeft { get; set; }
    public int Winner { get; set; }
    public (int One, int Two) TeamPoints { get; set; }
    public bool IsGateOpen { get; set; }
    public string ExplodedBarrels { get; set; } = "";
    public string UsedCrates { get; set; } = "";
    public Vector2 HalfSize { get; set; }
    public bool Respawns { get; init; }
    public bool HasTeams { get; init; }
    public int Bots { get; init; }
    public int RoundSeconds { get; init; }
    public List<FighterView> Fighters { get; } = [];

    /// <summary>This device's own player in the match.</summary>
    public FighterView? Self { get; set; }

    // ---- the screen ----

    public string Scene { get; init; } = "";
    public bool IsLoading { get; init; }
    public float TimeScale { get; init; }
    public bool HasWindow { get; init; }
    public bool HasRespawnScreen { get; init; }
    public bool HasHud { get; set; }

    /// <summary>Distance between camera and player: the limit in the current view, and the current value.</summary>
    public (float Allowed, float Distance) Camera { get; set; }
    public bool CameraFollowsAnother { get; set; }

    /// <summary>True if the result of the last round is shown as a victory; null if there is no result.</summary>
    public bool? IsShownVictory { get; set; }

    /// <summary>Scoreboard of that result.</summary>
    public string ShownScoreboard { get; set; } = "";
    public int EarnedExperience { get; set; }

    // ---- the player ----

    public int Cash { get; init; }
    public int LeastBalance { get; init; }
    public bool HasOwnAutoFire { get; init; }
    public bool HasAutoFire { get; init; }
    public int IgnoredEscapes { get; init; }
    public bool HoldsMovementKey { get; init; }
    public bool HoldsTrigger { get; init; }

    // ---- since the client was started ----

    public int Hits { get; init; }
    public int ItemsUsed { get; init; }
    public IReadOnlyList<(string Line, double At)> ChatLines { get; init; } = [];

    /// <summary>Number of scene objects at each visit to the menu.</summary>
    public List<int> ObjectsInMenu { get; init; } = [];

    // ---- derived values ----

    public bool IsInRound => Phase is MatchPhase.FreezeTime or MatchPhase.Playing;
    public bool IsSinglePlayer => Match is not null && Room is null;

    /// <summary>True if the device takes part in its room's match.</summary>
    public bool IsInRoomMatch => Room is not null && IsRoomPlaying && Self is not null;

    /// <summary>The host's device, or null if it isn't in the same match.</summary>
    public DeviceView? Host => !IsInRoomMatch ? null : DevicesInMatch.FirstOrDefault(static other => other.IsHost);

    /// <summary>All devices in the same match, including this one.</summary>
    public IEnumerable<DeviceView> DevicesInMatch => AllDevices.Devices.Where(other => other.IsInRoomMatch && other.Room == Room);

    /// <summary>The previous check if it was in the same round, otherwise null.</summary>
    public DeviceView? EarlierInRound =>
        IsInRound && Before is { IsInRound: true } before && (before.Match, before.Round) == (Match, Round) ? before : null;

    public int CountAlive() => Fighters.Count(static f => f.IsAlive);
    int TeamSize(int team) => Fighters.Count(f => f.Team == team);
    public bool HasUnevenTeams => HasTeams && Math.Abs(TeamSize(1) - TeamSize(2)) > 1;
    public bool HasEmptyTeam => HasTeams && Fighters.Count > 1 && (TeamSize(1) == 0 || TeamSize(2) == 0);

    /// <summary>Description for the timeline.</summary>
    public string State
    {
        get
        {
            string where = IsLoading ? "loading" : Match is null ? Room is null ? "menu" : "lobby"
                : $"{Scene}, round {Round}, {Phase}{(Phase == MatchPhase.Intermission ? $", winner {Winner}" : "")}";
            string points = HasTeams && Match is not null ? $", {TeamPoints.One} to {TeamPoints.Two}" : "";
            return $"{where}{points}{(Me > 0 ? $", member {Me}" : "")}{(IsHost ? ", host" : "")}";
        }
    }

    public override string ToString() => $"{Device.Name}: {State}, {SecondsLeft} s left; {Self}";

    // ---- history ----

    /// <summary>Times at which this device entered the current match, round and room.</summary>
    public double MatchSince { get; private set; }
    public double RoundSince { get; private set; }
    public double JoinedAt { get; private set; }

    /// <summary>True if this device was in the match when the round began.</summary>
    public bool SawRoundBegin { get; private set; }
    public bool SawRoundEnd { get; private set; }
    public bool WasAliveInRound { get; private set; }

    /// <summary>True if somebody has left the match since the teams were even, or if they weren't when this device joined.</summary>
    public bool MayHaveUnevenTeams { get; private set; }
    double playerLeftAt;
    public bool WasInRoom { get; private set; }

    /// <summary>Position and time at which the player last made progress. Used to find players who are stuck.</summary>
    public (Vector3 Position, double Since) Progress { get; private set; }

    /// <summary>Number of checks with new hits on this device since another player was last hurt.</summary>
    public int IneffectiveHits { get; private set; }

    public void CountHits()
    {
        bool isHurt = DevicesInMatch.Any(other => other != this && other.Fighters.Exists(static f => f.IsOwned && f.Before is { } before
            && (f.Health < before.Health || f.Armour < before.Armour || f.Life != before.Life)));
        if (Before is { } last && IsInRoomMatch && !isHurt) IneffectiveHits = last.IneffectiveHits + (Hits > last.Hits ? 1 : 0);
    }

    /// <summary>Drops the reference to the previous check, so that only one is kept in memory.</summary>
    public void DropPrevious()
    {
        Before = null;
        foreach (var fighter in Fighters) fighter.Before = null;
    }

    /// <summary>Updates the history from the previous check.</summary>
    public void UpdateHistory()
    {
        const double takingOverBots = 3;
        var before = Before;
        WasInRoom = Room is not null || before is { WasInRoom: true };
        JoinedAt = before is not null && (before.Room, before.Me) == (Room, Me) ? before.JoinedAt : Device.Now;
        MatchSince = before?.Match == Match && before is not null ? before.MatchSince : Time;
        bool isSameRound = EarlierInRound is not null;
        RoundSince = isSameRound ? before!.RoundSince : Time;
        SawRoundBegin = isSameRound ? before!.SawRoundBegin
            : before is { Phase: MatchPhase.Intermission } && before.Match == Match && !AllDevices.WasDisturbed;
        SawRoundEnd = Phase == MatchPhase.Intermission && before is not null && (before.Match, before.Round) == (Match, Round)
            && (before.IsInRound || before.SawRoundEnd);
        WasAliveInRound = Self is { IsAlive: true } || isSameRound && before!.WasAliveInRound;
        bool hasLostPlayer = before is not null
            && before.Fighters.Exists(earlier => !earlier.IsBot && !Fighters.Exists(f => f.Key == earlier.Key));
        playerLeftAt = hasLostPlayer || before?.Match != Match ? Time : before?.playerLeftAt ?? Time;
        MayHaveUnevenTeams = HasUnevenTeams && (Time - playerLeftAt < takingOverBots || before is { MayHaveUnevenTeams: true });
        bool isStuck = before?.Self is not null && Self is { IsAlive: true } && HoldsMovementKey && !HasWindow
            && before.Self.Key == Self.Key && Vector3.Distance(before.Progress.Position, Self.Position) < 2;
        Progress = isStuck ? before!.Progress : (Self?.Position ?? default, Time);
    }
}
