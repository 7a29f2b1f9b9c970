using Engine;
using Engine.Input;
using Game.Core;
using Game.Weapons.Guns;

namespace Game.Weapons.Explosives;

/// <summary>All explosives in the game.</summary>
public sealed partial record Explosive
{
    /// <summary>Flight of everything thrown by hand. A steeper launch would pass above near opponents under the crosshair.</summary>
    public static readonly Flight Thrown = new(36) { HasGravity = true, LaunchAngle = 5 };

    static readonly Flight rocket = new(60)
        { Model = "Thing/Rocket", Sound = "rocket/fly", Trail = BlastEffects.Trail };

    static readonly Action<World, Blast> explosion = static (world, blast) =>
    {
        BlastEffects.Explosion(world, blast.Position, blast.Explosive.Radius);
        BlastDamage.Apply(world, blast, "explosion");
    };

    static readonly Explosive[] all =
    [
        new(WeaponIds.Grenade, 11, explosion)
        {
            Flight = Thrown, Button = new("HudThrowGrenade", "Throw grenade", Key.D6),
            Consumable = new("Grenade", "Grenades", "grenade", ("Grenade", "GrenadeBuy"), static () => GameValues.MaxGrenades),
        },
        new(WeaponIds.SonicGrenade, 11, static (world, blast) =>
        {
            BlastEffects.SoundRing(world, blast.Position, blast.Explosive.Radius);
            BlastDamage.Apply(world, blast, "Soundwave");
        })
        {
            Flight = Thrown, Button = new("HudThrowSoundwave", "Throw sonic grenade", Key.D7),
            Consumable = new("SoundWave", "Sonic grenades", "soundwave", ("Soundwave", "SoundwaveBuy"),
                static () => GameValues.MaxSonicGrenades),
        },
        new(WeaponIds.SmokeGrenade, SmokeCloud.Radius)
        {
            Cloud = static blast => SmokeCloud.Spawn(blast),
            Flight = Thrown, Button = new("HudThrowSmoke", "Throw smoke grenade", Key.D8),
            Consumable = new("SmokeBomb", "Smoke grenades", "smoke", ("Smoke", "SmokeBombBuy"), static () => GameValues.MaxSmokeGrenades),
        },
        new(WeaponIds.Flashbang, Flashbang.Radius, static (world, blast) =>
        {
            BlastEffects.Flashbang(world, blast.Position);
            Flashbang.BlindPlayers(world, blast.Position);
        })
        {
            Flight = Thrown, Button = new("HudThrowFlash", "Throw flashbang", Key.D9),
            Consumable = new("FlashBomb", "Flashbangs", "flash", ("Flash", "FlashBombBuy"), static () => GameValues.MaxFlashbangs),
        },
        new(WeaponIds.RocketLauncher, 10, explosion) { Flight = rocket },
        new(WeaponIds.Rpg, 10, explosion) { Flight = rocket },
        new(WeaponIds.RemoteBomb, 10, explosion),
        new(WeaponIds.GasLauncher, GasCloud.Radius, static (world, blast) =>
        {
            BlastEffects.Explosion(world, blast.Position, blast.Explosive.Radius, .5f);
            BlastDamage.Apply(world, blast, "explosion");
        }) { Cloud = static blast => GasCloud.Spawn(blast), Flight = rocket with { Model = "Thing/GasBomb" } },
    ];

    // ---- arena hazards, not player weapons ----

    public static readonly Explosive
        Barrel = new(WeaponIds.ArenaExplosion, 9, static (world, blast) =>
        {
            BlastEffects.Barrel(world, blast.Position, blast.Explosive.Radius);
            BlastDamage.Apply(world, blast, "explosion/barrel");
        }) { Damage = 5000 },
        AirBomb = new(WeaponIds.ArenaExplosion, 7.5f, static (world, blast) =>
        {
            BlastEffects.Explosion(world, blast.Position + new System.Numerics.Vector3(0, .4f, 0), blast.Explosive.Radius, 1.2f);
            BlastDamage.Apply(world, blast, "explosion");
        }) { Damage = 2000 };
}
