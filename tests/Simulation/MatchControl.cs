using Game.Bots;
using Game.Match;

namespace Simulation;

/// <summary>Changes a match directly, without a player's input.</summary>
static class MatchControl
{
    /// <summary>Stops or continues all bots of a device.</summary>
    public static void PauseBots(Device device, bool isPaused) => In(device, match =>
    {
        foreach (var player in match.Players) if (player.Find<BotBrain>() is { } brain) brain.Enabled = !isPaused;
    });

    public static void Die(Device device) => In(device, static match => match.LocalPlayer?.PlayerHealth.Kill());

    /// <summary>Lets the clock run out. Call it for all devices, since they don't let the host end a round early.</summary>
    public static void EndPhase(Device device, bool isIntermission) =>
        In(device, match => { if (match.IsBetweenRounds == isIntermission) match.Clock.Begin(0); });

    static void In(Device device, Action<GameManager> action)
    {
        if (device.World is not { } world) return;
        using var visit = world.Enter();
        if (GameManager.Instance is { } match) action(match);
    }
}
