using System.Numerics;
using Engine;
using Network;

namespace Simulation;

enum MatchPhase { None, Joining, FreezeTime, Playing, Intermission }

/// <summary>What one device shows, and how it got there.</summary>
sealed class DeviceView
{
    public required MatchView All { get; init; }
    public required Device Device { get; init; }
    public required World World { get; init; }
    public required ScriptedPlayer Player { get; init; }
    public required DeviceView? Before { get; init; }

    /// <summary>Seconds of undisturbed play on this device, without pauses of a single-player match.</summary>
    public required double Time { get; init; }

    /// <summary>Seconds of undisturbed play of all devices.</summary>
    public required double RunTime { get; init; }

    public required string Scene { get; init; }
    public required bool IsLoading { get; init; }
    public required float TimeScale { get; init; }

    // ---- the room ----

    /// <summary>Null outside a room.</summary>
    public required Room? Room { get; init; }
    public required int Me { get; init; }
    public required bool IsMaster { get; init; }
    public required bool IsRoomPlaying { get; init; }
    public required int Members { get; init; }

    // ---- the match ----

    /// <summary>Which match it is; null outside an arena.</summary>
    public required object? Match { get; init; }
    public MatchPhase Phase { get; set; }
    public int Round { get; set; }
    public int SecondsLeft { get; set; }
    public int Winner { get; set; }
    public (int One, int Two) TeamPoints { get; set; }
    public required bool Respawns { get; init; }
    public required bool HasTeams { get; init; }
    public required int Bots { get; init; }
    public required int RoundSeconds { get; init; }

    public List<FighterView> Fighters { get; } = [];

    /// <summary>This device's own player in the match.</summary>
    public FighterView? Self { get; set; }

    // ---- the player ----

    public required int LeastBalance { get; init; }
    public required bool HasWindow { get; init; }

    // ---- what follows from it ----

    public bool IsInRound => Phase is MatchPhase.FreezeTime or MatchPhase.Playing;
    public bool IsSinglePlayer => Match is not null && Room is null;

    /// <summary>The match here is the room's, and the device takes part in it.</summary>
    public bool IsInRoomMatch => Room is not null && IsRoomPlaying && Self is not null;

    /// <summary>The master's device, if it takes part in the same match.</summary>
    public DeviceView? Master => !IsInRoomMatch ? null
        : All.Devices.FirstOrDefault(other => other.Room == Room && other.IsMaster && other.IsInRoomMatch);

    /// <summary>The last check saw the same round of the same match.</summary>
    public DeviceView? EarlierInRound =>
        IsInRound && Before is { IsInRound: true } before && (before.Match, before.Round) == (Match, Round) ? before : null;
}

/// <summary>A fighter as one device shows it.</summary>
sealed class FighterView
{
    public required DeviceView On { get; init; }

    /// <summary>The same object as long as the device shows the same fighter: ids are used again.</summary>
    public required object Key { get; init; }
    public required int Id { get; init; }
    public required string Name { get; init; }
    public required int Team { get; init; }
    public required bool IsBot { get; init; }

    /// <summary>This device controls it.</summary>
    public required bool IsOwned { get; init; }
    public required bool IsAlive { get; init; }
    public required int Life { get; init; }
    public required bool CanBeHurt { get; init; }
    public required bool HasWorkingWeapon { get; init; }
    public required int Kills { get; init; }
    public required int Deaths { get; init; }
    public required Vector3 Position { get; init; }
    public required float Health { get; init; }
    public required int Gun { get; init; }
    public required int Rounds { get; init; }

    /// <summary>The same fighter on the device that controls it; null while that one isn't in the match.</summary>
    public FighterView? Owner => IsOwned ? this : !On.IsInRoomMatch ? null
        : On.All.Devices.FirstOrDefault(device => device.Room == On.Room && device.Me == ObjectId.OwnerOf(Id) && device.IsInRoomMatch)
            ?.Fighters.Find(fighter => fighter.Id == Id && fighter.IsOwned);

    public FighterView? Before => On.Before?.Fighters.Find(fighter => fighter.Key == Key);
}
