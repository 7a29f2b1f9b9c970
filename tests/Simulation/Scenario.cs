namespace Simulation;

enum ActionKind
{
    /// <summary>A client starts and joins the room.</summary>
    Join,

    /// <summary>The player returns to the room from any screen.</summary>
    ReturnToRoom,
    LeaveToMenu, PlayAlone,

    /// <summary>The client's process is killed.</summary>
    Kill,

    /// <summary>Interrupts the connection for some seconds.</summary>
    Interrupt,

    /// <summary>From now on, the connection loses this share of packets.</summary>
    Degrade,

    /// <summary>The client freezes for some seconds.</summary>
    Stall,

    /// <summary>Stops all input until the devices have been compared.</summary>
    Compare,

    /// <summary>Direct changes to the match, used only in <see cref="Cases"/>.</summary>
    Die, EndRound, EndIntermission,
}

/// <summary>An action in a scenario. It does nothing if it isn't possible at that moment, so any other action can be left out.</summary>
/// <param name="At">Seconds from the start.</param>
/// <param name="Device">Its index among the scenario's players, or <see cref="Host"/>.</param>
readonly record struct ScenarioAction(double At, ActionKind Kind, int Device = 0, double Value = 0)
{
    /// <summary>Selects the device that is the room's host at that moment.</summary>
    public const int Host = -1;

    public override string ToString() => FormattableString.Invariant(
        $"{(Kind == ActionKind.Compare ? "" : Device == Host ? "host: " : $"P{Device}: ")}{Kind}{(Value > 0 ? $" {Value:0.##}" : "")}");
}

/// <param name="Uptime">Seconds for which the client has been running when it joins.</param>
/// <param name="Room">Name of the room that the player joins.</param>
/// <param name="Gun">Gun that the player has chosen, or 0 for the usual one.</param>
sealed record SimulatedPlayer(int FrameRate, ConnectionQuality Connection, bool IsRich = false, bool HasAutoFire = false,
    double Uptime = 0, string Room = "room", int Gun = 0);

enum RoomKind { Local, Online, QuickPlay }

/// <summary>Settings and actions of a simulated match. Players do everything else by themselves.</summary>
sealed record Scenario(int Seed, SimulatedPlayer[] Players, ScenarioAction[] Actions)
{
    public required string Mode { get; init; }
    public required string Arena { get; init; }
    public RoomKind Room { get; init; } = RoomKind.Online;
    public int Bots { get; init; }
    public int RoundSeconds { get; init; } = 300;
    public double Seconds { get; init; } = 60;

    /// <summary>True to compare the sounds on all devices too. They only agree if no connection was interrupted.</summary>
    public bool ComparesSounds { get; init; }

    /// <summary>Returns a copy with only some of the actions.</summary>
    public Scenario With(IEnumerable<int> actions) => this with { Actions = [.. actions.Select(index => Actions[index])] };

    public override string ToString() =>
        $"{Mode} in {Arena}, {Room}, {Players.Length} players, {Bots} bots, rounds of {RoundSeconds} s, {Seconds:0} s";
}
