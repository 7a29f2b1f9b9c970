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

    /// <summary>Only works on the host's device.</summary>
    public static void EndRound(Device device) => In(device, static match => match.EndRound());
    public static void EndIntermission(Device device) => In(device, static match => match.BeginNextRound());

    static void In(Device device, Action<GameManager> action)
    {
        if (device.World is not { } world) return;
        using var visit = world.Enter();
        if (GameManager.Instance is { } match) action(match);
    }
}
