using Engine;
using Game.Core;

namespace Game.Hud;

/// <summary>What this device's player may use up in a match: what he owns, and at most so many of it. Whoever keeps his record fills it.</summary>
public sealed class Supplies
{
    static readonly PerWorld<Supplies> current = new(static () => new());

    public static Supplies Current => current.Value;

    public int Medkits { get; set; } = 2;
    public int MedkitsUsed { get; private set; }
    public int MedkitsLeft => Math.Max(0, Math.Min(Medkits, UpdateChecker.MaxMedKit - MedkitsUsed));

    /// <summary>One of his was used: his record has one less.</summary>
    public event Action? MedkitTaken;

    public void UseMedkit()
    {
        Medkits--;
        MedkitsUsed++;
        MedkitTaken?.Invoke();
    }

    /// <summary>A match begins: the limits count anew.</summary>
    public void ResetUsageLimits() => MedkitsUsed = 0;
}
