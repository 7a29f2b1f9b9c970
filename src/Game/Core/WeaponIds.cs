namespace Game.Core;

/// <summary>Weapons and items of the weapon table that have special rules.</summary>
public static class WeaponIds
{
    public const int Grenade = 29, Knife = 31, Axe = 32, Medkit = 33, SmokeGrenade = 34, Flashbang = 35, SonicGrenade = 36,
        RocketLauncher = 37, Rpg = 47, RemoteBomb = 48, GasLauncher = 49;

    /// <summary>Explosions of the arena, which aren't in the table.</summary>
    public const int ArenaExplosion = 500;

    /// <summary>Guns that every player owns, also used as fallback.</summary>
    public const int StartingPrimary = 0, StartingSecondary = 22;

    public const int FirstDayGift = 4, TutorialPrimary = 10, TutorialSecondary = 24;

    /// <summary>Guns that can't be bought, only received as a gift.</summary>
    public static readonly int[] GiftOnly = [28, 9];

    public static readonly int[] GunCrateGuns = [13, 1, 12, 5, 2];
}
