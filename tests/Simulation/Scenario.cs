namespace Simulation;

enum ActKind
{
    /// <summary>A client starts and joins the room.</summary>
    Join,

    /// <summary>Goes back to the room, from wherever the player is.</summary>
    ReturnToRoom,
    LeaveToMenu, PlayAlone,

    /// <summary>The client's process is killed.</summary>
    Kill,

    /// <summary>The connection is interrupted for so many seconds, or from now on loses this share of packets.</summary>
    Interrupt, Degrade,

    /// <summary>The computer does nothing for so many seconds.</summary>
    Stall,

    /// <summary>Everybody rests until all devices have been compared.</summary>
    Compare,

    /// <summary>Only for cases: moments that a player brings about otherwise.</summary>
    Die, EndRound, EndIntermission,
}

/// <summary>Something that happens to a device. It does nothing when it makes no sense, so that any other act can be left out.</summary>
/// <param name="At">Seconds from the start.</param>
/// <param name="Device">Its index among the scenario's players, or <see cref="Host"/>.</param>
readonly record struct Act(double At, ActKind Kind, int Device = 0, double Value = 0)
{
    /// <summary>The room's host at that moment.</summary>
    public const int Host = -1;

    public override string ToString() => FormattableString.Invariant(
        $"{(Kind == ActKind.Compare ? "" : Device == Host ? "host: " : $"P{Device}: ")}{Kind}{(Value > 0 ? $" {Value:0.##}" : "")}");
}

/// <param name="Uptime">Seconds for which the client has been running when it joins.</param>
sealed record SimulatedPlayer(int FrameRate, ConnectionQuality Connection, bool IsRich = false, bool HasAutoFire = false,
    double Uptime = 0);

enum RoomKind { Local, Online, QuickPlay }

/// <summary>Everything that happens in a simulated match, apart from what its players do by themselves.</summary>
sealed record Scenario(int Seed, SimulatedPlayer[] Players, Act[] Acts)
{
    public required string Mode { get; init; }
    public required string Arena { get; init; }
    public RoomKind Room { get; init; } = RoomKind.Online;
    public int Bots { get; init; }
    public int RoundSeconds { get; init; } = 300;
    public double Seconds { get; init; } = 60;

    /// <summary>The same with only these of its acts.</summary>
    public Scenario With(IEnumerable<int> acts) => this with { Acts = [.. acts.Select(index => Acts[index])] };

    public override string ToString() =>
        $"{Mode} in {Arena}, {Room}, {Players.Length} players, {Bots} bots, rounds of {RoundSeconds} s, {Seconds:0} s";
}
