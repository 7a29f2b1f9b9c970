using Game.Bots;
using Game.Match;

namespace Simulation;

/// <summary>What the simulation does to a match itself, instead of a player.</summary>
static class MatchControl
{
    /// <summary>Bots stand still while devices are compared.</summary>
    public static void LetBotsRest(Device device, bool rest) => In(device, match =>
    {
        foreach (var player in match.Players) if (player.Find<BotBrain>() is { } brain) brain.Enabled = !rest;
    });

    public static void Die(Device device) => In(device, static match => match.LocalPlayer?.PlayerHealth.Kill());

    /// <summary>Only the host's device can.</summary>
    public static void EndRound(Device device) => In(device, static match => match.EndRound());
    public static void EndIntermission(Device device) => In(device, static match => match.BeginNextRound());

    static void In(Device device, Action<GameManager> act)
    {
        if (device.World is not { } world) return;
        using var visit = world.Enter();
        if (GameManager.Instance is { } match) act(match);
    }
}
