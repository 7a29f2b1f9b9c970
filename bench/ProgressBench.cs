using Engine;
using Game;
using Game.Core;
using Game.Core.Saved;
using Game.Core.Tables;
using Game.Economy;
using Game.Modes;

namespace Benchmarks;

/// <summary>
/// What an average player owns after some hours of Team deathmatch against bots, and when nothing is left to reach, with and without
/// "Double rewards". They buy the best gun that they can afford, then the cheapest upgrade, fighter and skin. Missions and daily rewards
/// aren't included. Run it after changing levels, prices or rewards.
/// </summary>
static class ProgressBench
{
    const int MaxHours = 300;

    static readonly int[] shownHours = [1, 3, 10, 30, 100];

    static GameData Record => DataManager.Instance!.GameData;

    public static void Run()
    {
        var hour = EarningsBench.RoundsOfAnHour(GameMode.Of("TeamdeathMatch")!);
        Console.WriteLine($"{"",-24} {"level",6} {"guns",6} {"upgrades",9} {"fighters",9} {"skins",6}");
        Play(hour, isDoubled: false);
        Play(hour + hour, isDoubled: true);
    }

    static void Play(Reward pay, bool isDoubled)
    {
        var world = new World();
        using var visit = world.Enter();
        GameRoot.Build(world);
        var guns = WeaponTable.Instance.All.Where(static gun => GunShop.IsCollected(gun.WeaponId)).ToArray();
        bool isComplete = false;
        for (int hours = 1; hours <= MaxHours && !isComplete; hours++)
        {
            pay.AddMoney();
            Levels.AddExperience(pay.Xp);
            var levels = Levels.PayLevels();
            if (isDoubled) levels.Reward.AddMoney();
            Spend(guns);
            isComplete = Record.Level == LevelTable.Last && LeftForDiamonds == 0 && guns.All(static gun => GunShop.IsOwned(gun.WeaponId))
                && !Upgrades(guns).Any();
            if (isComplete || shownHours.Contains(hours)) Print($"{hours} h{(isDoubled ? ", doubled" : "")}", guns);
        }
    }

    static void Spend(WeaponData[] guns)
    {
        foreach (var gun in guns.OrderByDescending(static gun => gun.UnlockPrice))
            if (!GunShop.IsOwned(gun.WeaponId) && gun.RequiredLevel <= Record.Level && gun.UnlockPrice <= Record.Cash)
                GunShop.Instance!.Buy(gun.WeaponId);
        while (Upgrades(guns).OrderBy(static upgrade => upgrade.Price).FirstOrDefault() is { Price: > 0 } next && next.Price <= Record.Gold)
        {
            Record.Gold -= next.Price;                            // the waiting time is over before the next purchase
            Record.UpgradeLevel.AddOrUpdate(next.Gun, Record.GetUpgradeLevel(next.Gun) + 1);
        }
        if (guns.All(static gun => GunShop.IsOwned(gun.WeaponId))) while (LeftForDiamonds > 0 && Exchange.Buy(10) is not null) { }
        foreach (var fighter in CharacterTable.Instance.All.OrderBy(static fighter => fighter.Price))
        {
            if (fighter.Price <= Record.Diamond) CharacterShop.Buy(fighter);
            foreach (var skin in fighter.Textures)
                if (skin.TexturePrice <= Record.Diamond) CharacterShop.BuyTexture(fighter, skin.TextureId);
        }
    }

    /// <summary>The next upgrade of each gun that the player owns.</summary>
    static IEnumerable<(int Gun, int Price)> Upgrades(WeaponData[] guns) => guns
        .Where(static gun => GunShop.IsOwned(gun.WeaponId) && Record.GetUpgradeLevel(gun.WeaponId) + 1 < gun.Upgrades.Length)
        .Select(static gun => (gun.WeaponId, new OwnedWeapon(gun.WeaponId).GetNextUpgradeParameters().Price));

    /// <summary>Fighters and skins that the player doesn't own.</summary>
    static int LeftForDiamonds => CharacterTable.Instance.All.Sum(static fighter =>
        (CharacterShop.Owns(fighter) ? 0 : 1) + fighter.Textures.Count(static skin => !CharacterShop.Owns(skin.TextureId)));

    static void Print(string name, WeaponData[] guns)
    {
        var (owned, upgrades) = (guns.Count(static gun => GunShop.IsOwned(gun.WeaponId)),
            guns.Sum(static gun => Record.GetUpgradeLevel(gun.WeaponId) + 1));
        Console.WriteLine($"{name,-24} {Record.Level,6} {owned,6} {upgrades,9} {Record.OwnedCharacters.Count,9} "
            + $"{Record.UnlockedTextures.Count,6}");
    }
}
