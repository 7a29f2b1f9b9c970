using Engine;
using Game.Core;
using Game.Core.Saved;

namespace Game.Economy;

/// <summary>A set of rewards from the daily calendar, a crate or a video.</summary>
/// <param name="Term">Text key of the description that daily gifts have.</param>
public sealed record Gift(string Term = "")
{
    /// <summary>Money for players who already own all guns of a gift.</summary>
    public static readonly Gift Consolation = new("400 cash") { Money = new(0, 400, 0, 0) };

    public Reward Money { get; init; }
    public (int WeaponId, int Count)[] Supplies { get; init; } = [];
    public int FreeUpgrades { get; init; }
    public int DoubleExperienceMinutes { get; init; }

    /// <summary>A gun, permanently unless <see cref="GunMinutes"/> is set.</summary>
    public int? Gun { get; init; }
    public int GunMinutes { get; init; }

    /// <summary>A random gun of these that the player doesn't own, or money if they own all.</summary>
    public static Gift OneOf(int[] guns, int minutes)
    {
        int[] left = Array.FindAll(guns, static g => !GunShop.IsOwned(g));
        return left.Length == 0 ? Consolation : new() { Gun = left[World.Current.Random.Next(left.Length)], GunMinutes = minutes };
    }

    /// <summary>Gives all of it and saves once.</summary>
    public Gift Give()
    {
        var record = DataManager.Instance!.GameData;
        Money.AddMoney();
        record.FreeGunUpgrade += FreeUpgrades;
        foreach (var (id, count) in Supplies) Economy.Supplies.Current.Of(id)!.Add(count);
        if (DoubleExperienceMinutes > 0) Boosts.DoubleExperience(DoubleExperienceMinutes);
        if (Gun is { } gun) GiveGun(record, gun);
        DataManager.Instance.SaveGameData();
        return this;
    }

    void GiveGun(GameData record, int gun)
    {
        if (GunMinutes > 0) GunShop.Instance!.GrantTemporarily(gun, GunMinutes); else record.Own(gun);
    }
}
