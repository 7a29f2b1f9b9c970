using Engine;
using Game.Core;

namespace Game.Hud;

/// <summary>What this device's player may use up in a match: what he owns, but at most so many of it.</summary>
public sealed class Supplies
{
    static readonly PerWorld<Supplies> current = new(static () => new());

    public static Supplies Current => current.Value;

    int medkitsUsed;

    public event Action? MedkitUsed;

    public int MedkitsLeft => Math.Max(0, Math.Min(DataManager.Instance?.Gamedata.MedKit ?? 0, UpdateChecker.MaxMedKit - medkitsUsed));

    public void UseMedkit()
    {
        DataManager.Instance!.Gamedata.MedKit--;
        medkitsUsed++;
        MedkitUsed?.Invoke();
    }

    /// <summary>A match begins: the limits count anew.</summary>
    public void ResetUsageLimits() => medkitsUsed = 0;
}
