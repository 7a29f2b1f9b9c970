using Engine;
using Game.Core;
using Game.Core.Saved;

namespace Game.Economy;

/// <summary>What a player gets at once, from a day, a crate or a film. The gift of a day has a sentence, by its term.</summary>
public sealed record Gift(string Term = "")
{
    static readonly Gift consolation = new() { Money = new(0, 400, 0, 0) };

    public Reward Money { get; init; }
    public (int WeaponId, int Count)[] Supplies { get; init; } = [];
    public int FreeUpgrades { get; init; }
    public int DoubleExperienceMinutes { get; init; }

    /// <summary>A gun for so many minutes; without minutes for good.</summary>
    public int? Gun { get; init; }
    public int GunMinutes { get; init; }

    /// <summary>One of these guns that he hasn't got; who has them all gets money.</summary>
    public static Gift OneOf(int[] guns, int minutes)
    {
        int[] left = Array.FindAll(guns, static g => !GunShop.IsOwned(g));
        return left.Length == 0 ? consolation : new() { Gun = left[World.Current.Random.Next(left.Length)], GunMinutes = minutes };
    }

    /// <summary>All of it in one step, and saved.</summary>
    public Gift Give()
    {
        var record = DataManager.Instance!.Gamedata;
        Money.PayMoney();
        record.FreeGunUpgrade += FreeUpgrades;
        foreach (var (id, count) in Supplies) Economy.Supplies.Current.Of(id)!.Add(count);
        if (DoubleExperienceMinutes > 0) Boosts.DoubleExperience(DoubleExperienceMinutes);
        if (Gun is { } gun) GiveGun(record, gun);
        DataManager.Instance.SaveGameData(compulsory: true);
        return this;
    }

    void GiveGun(GameData record, int gun)
    {
        if (GunMinutes > 0) GunShop.Instance!.Lend(gun, GunMinutes); else record.Unlockgun.Add(gun);
    }
}
