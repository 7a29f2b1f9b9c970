using System.Numerics;

namespace Game.Modes;

/// <summary>Match as seen by a <see cref="GameMode"/>.</summary>
public interface IMatch
{
    MatchPhase Phase { get; }

    /// <summary>Seconds since the end of the freeze time. 0 except during <see cref="MatchPhase.Playing"/>.</summary>
    float SecondsPlayed { get; }

    /// <summary>Seconds since the latest death or departure of a player in this round, or since it began.</summary>
    float SecondsSinceLoss { get; }

    /// <summary>Seconds by which this device may have learned of events later than the host.</summary>
    float MaxDelay { get; }

    /// <summary>True if the clock of the round has run out.</summary>
    bool IsTimeUp { get; }

    /// <summary>Id of the first player on the scoreboard, or of the leading team.</summary>
    int Leader { get; }

    IReadOnlyList<IPlayer> Players { get; }
    Vector3 Gate { get; }
    void OpenGate();
}

/// <summary>Player as seen by a <see cref="GameMode"/>.</summary>
public interface IPlayer
{
    int Id { get; }
    Vector3 Position { get; }
    bool IsAlive { get; }

    /// <summary>Kills in the current round.</summary>
    int Kills { get; }
}

/// <summary>A place that a player should reach. The HUD shows it, and bots go there while it is active.</summary>
/// <param name="Height">Height of the marker above the position.</param>
/// <param name="Title">Shown while it is active, with the reason below it.</param>
/// <param name="InactiveTitle">Shown to a player who arrives while it isn't active, or null.</param>
/// <param name="SecondsLeft">Time to reach it while it is active. The clock shows it if the round would last longer.</param>
public readonly record struct Objective(Vector3 Position, float Radius, float Height, string Icon, string Title, string Reason,
    bool IsActive, string? InactiveTitle = null, float SecondsLeft = float.PositiveInfinity);

/// <summary>Result of a round.</summary>
/// <param name="Winner">Id of a player, or of a team in modes with teams.</param>
/// <param name="IsVictory">True if the round was won before its time was up. The victory is shown for some seconds before the
/// results.</param>
public readonly record struct Decision(int Winner, bool IsVictory = false);
