using System.Numerics;

namespace Game.Modes;

/// <summary>What a game mode can see of the match.</summary>
public interface IMatch
{
    MatchPhase Phase { get; }

    /// <summary>Seconds since the freeze time ended; 0 outside of <see cref="MatchPhase.Playing"/>.</summary>
    float SecondsPlayed { get; }

    /// <summary>The clock of the round has run out.</summary>
    bool IsTimeUp { get; }

    /// <summary>The id of the first player on the scoreboard, or of the leading team.</summary>
    int Leader { get; }

    IReadOnlyList<IPlayer> Players { get; }
    Vector3 Gate { get; }
    void OpenGate();
}

public interface IPlayer
{
    int Id { get; }
    int Team { get; }
    Vector3 Position { get; }
    bool IsAlive { get; }
    PlayerScore Score { get; }
}

/// <summary>A place that a player should reach. The HUD shows it, and bots go there while it is active.</summary>
/// <param name="Title">Shown while it is active, with the reason below it.</param>
/// <param name="Refusal">Shown to a player who arrives while it isn't active.</param>
public readonly record struct Objective(Vector3 Position, float Radius, string Icon, string Title, string Reason, string Refusal,
    bool IsActive);

/// <summary>The round is decided.</summary>
/// <param name="Winner">The id of a player, or of a team in modes with teams.</param>
/// <param name="IsVictory">Everybody sees the victory for some seconds before the result.</param>
public readonly record struct Decision(int Winner, bool IsVictory = false);
