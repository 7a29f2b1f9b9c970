using Engine;

namespace Game.Core;

/// <summary>
/// Settings of a match that this device accepts from others: those that the menu or the owner of a server can choose. A modified game can
/// send any value. All devices replace it by the same one, so they still play the same match.
/// </summary>
public static class MatchLimits
{
    public const int MaxRoundMinutes = 60, MaxFreezeTime = 5, MaxBots = 7;

    static readonly PerWorld<int> minRoundSeconds = new(static () => 60);

    /// <summary>Shortest round. <c>--round</c> and tests lower it, on all devices of a match.</summary>
    public static int MinRoundSeconds { get => minRoundSeconds.Value; set => minRoundSeconds.Value = value; }

    public static int RoundSeconds(int received) => Math.Clamp(received, MinRoundSeconds, MaxRoundMinutes * 60);
    public static int FreezeTime(int received) => Math.Clamp(received, 0, MaxFreezeTime);
    public static int Bots(int received) => Math.Clamp(received, 0, MaxBots);
}
