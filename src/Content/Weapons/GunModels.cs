using Engine;
using Engine.Drawing;
using Game.Weapons.Guns;

namespace Content.Weapons;

/// <summary>Registers the model of each weapon in the table.</summary>
static class GunModels
{
    static readonly Dictionary<int, Func<GunLook>> all = new()
    {
        // rifles
        [0] = new Rifle(GunColours.Plain).Build,
        [3] = new Rifle(GunColours.Hunter) { Stock = Stock.Solid, Clip = Clip.Short, Sight = Sight.Scope, Fore = .8f, Barrel = .5f }.Build,
        [4] = new Rifle(GunColours.Field) { Stock = Stock.Solid, Clip = Clip.Curved, Sight = Sight.Iron, Bulk = 1.15f,
            Barrel = .36f }.Build,
        [1] = new Rifle(GunColours.Reef) { Clip = Clip.Straight, Fore = .7f, Barrel = .2f }.Build,
        [12] = new Rifle(GunColours.Night) { Stock = Stock.Wire, Clip = Clip.Straight, Sight = Sight.Iron, Fore = .56f, Barrel = .16f,
            Brake = .06f }.Build,
        [5] = new Rifle(GunColours.Sun) { Stock = Stock.Wire, Clip = Clip.Drum, Fore = .6f, Barrel = .2f, Brake = .08f }.Build,
        [11] = new Rifle(GunColours.Dusk) { Stock = Stock.Bullpup, Clip = Clip.Straight, Sight = Sight.Scope, Fore = .66f,
            Barrel = .56f }.Build,
        [13] = new Rifle(GunColours.Rose) { Stock = Stock.Frame, Clip = Clip.Drum, Bulk = 1.25f, Fore = .9f, Barrel = .24f,
            Brake = .16f }.Build,
        [14] = new Rifle(GunColours.Plain) { Stock = Stock.Bullpup, Clip = Clip.Curved, Fore = .62f, Barrel = .24f }.Build,
        [10] = new Rifle(GunColours.Field) { Clip = Clip.Straight, Sight = Sight.Scope, Barrel = .3f }.Build,
        [9] = new Rifle(GunColours.Dusk) { Stock = Stock.Bullpup, Clip = Clip.Flat, Fore = .78f, Barrel = .18f,
            Bulk = 1.2f }.Build,
        [15] = new Rifle(GunColours.Crown) { Stock = Stock.Solid, Clip = Clip.Curved, Bulk = 1.2f, Barrel = .34f, Brake = .18f }.Build,
        [46] = new Rifle(GunColours.Crown) { Stock = Stock.Bullpup, Clip = Clip.Straight, Fore = .7f, Barrel = .22f }.Build,

        // heavy weapons
        [6] = () => HeavyGuns.Minigun(GunColours.Field, 5, 1.15f),
        [21] = () => HeavyGuns.Minigun(GunColours.Night, 6, 1.25f),
        [38] = () => HeavyGuns.Minigun(GunColours.Crown, 3, 1.3f),
        [2] = () => HeavyGuns.Shotgun(GunColours.Hunter, 1.05f),
        [8] = () => HeavyGuns.Shotgun(GunColours.Night, .95f, stocked: false),
        [41] = () => HeavyGuns.Shotgun(GunColours.Crown, 1.12f),
        [7] = () => HeavyGuns.Blaster(GunColours.Rose, .95f),
        [19] = () => HeavyGuns.Blaster(GunColours.Night, 1.05f),
        [30] = () => HeavyGuns.Blaster(GunColours.Crown, 1.1f),
        [16] = () => HeavyGuns.Thumper(GunColours.Hunter, .82f),
        [43] = () => HeavyGuns.Thumper(GunColours.Crown, .95f),
        [17] = () => HeavyGuns.Sniper(GunColours.Field, 1.45f, solid: true),
        [20] = () => HeavyGuns.Sniper(GunColours.Reef, 1.55f, solid: false),
        [42] = () => HeavyGuns.Sniper(GunColours.Crown, 1.6f, solid: false),
        [37] = () => Launchers.Launcher(GunColours.Field),

        // sidearms
        [22] = () => Pistols.Pistol(GunColours.Plain),
        [24] = () => Pistols.Pistol(GunColours.Sun, .5f),
        [28] = () => Pistols.Pistol(GunColours.Dusk, .48f, long_: true, bulk: 1.1f),
        [27] = () => Pistols.MachinePistol(GunColours.Night),
        [26] = () => Pistols.Revolver(GunColours.Hunter, .56f, 6),
        [23] = () => Pistols.Revolver(GunColours.Night, .7f, 5),
        [18] = () => Pistols.Pair(GunColours.Reef, .48f),
        [25] = () => Pistols.Pair(GunColours.Crown, .54f),

        // bows and melee weapons
        [40] = () => HandWeapons.Shield(GunColours.Plain),
        [45] = () => HandWeapons.Bow(GunColours.Crown),
        [44] = () => HandWeapons.Crossbow(GunColours.Hunter),
        [39] = () => HandWeapons.Bat(GunColours.Crown),
        [31] = HandWeapons.Knife,
        [32] = HandWeapons.Axe,
        [29] = Throwables.Frag,
        [34] = () => Throwables.Canister(Colour.Hex(0x8d98a6), Palette.Cream, glows: false),
        [35] = () => Throwables.Canister(Colour.Hex(0x39414f), Palette.LampLight, glows: true),
        [36] = Throwables.SoundWave,
        [33] = Throwables.Medkit,

        // found in crates
        [47] = () => Launchers.RocketTube(GunColours.Field),
        [48] = Throwables.Detonator,
        [49] = () => Launchers.Launcher(GunColours.Marsh),
        [50] = () => Launchers.FlameThrower(GunColours.Rose),
    };

    public static void Register()
    {
        foreach (var (id, build) in all)
        {
            Resources.Register("Gun/" + id, build);
            GunPictures.Register(id);
        }
    }
}
