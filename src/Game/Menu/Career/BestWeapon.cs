using Game.Core;
using Game.Core.Tables;

namespace Game.Menu.Career;

/// <summary>The weapon with the player's most kills. Barrels and other exploding objects count as one weapon.</summary>
/// <param name="Name">Empty before the first kill.</param>
readonly record struct BestWeapon(string Name, string Picture, int Kills)
{
    public static BestWeapon Now
    {
        get
        {
            var counts = DataManager.Instance!.GameData.KillCount;
            return counts.FindKeyOfMaxValue() switch
            {
                < 0 => new("", "", 0),
                WeaponIds.ArenaExplosion => new(Texts.Of("Explosions"), $"GunWhite/{WeaponIds.ArenaExplosion}",
                    counts[WeaponIds.ArenaExplosion]),
                var id => new(Texts.Of(WeaponTable.Instance.Get(id).Name), $"GunImage/{id}", counts[id]),
            };
        }
    }
}
