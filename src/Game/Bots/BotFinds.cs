using System.Numerics;
using Engine;
using Game.Arena;
using Game.Core;
using Game.Core.Tables;
using Game.Match;
using Game.Player;
using Game.Weapons;
using Game.Weapons.Explosives;
using Game.Weapons.Scenery;

namespace Game.Bots;

/// <summary>
/// How a bot uses its surroundings: it runs from explosives, picks up better guns and crates nearby, and shoots explosive barrels next to
/// enemies.
/// </summary>
sealed class BotFinds(PlayerManager self, BotSkill skill)
{
    /// <summary>
    /// Maximum detour in units, pickup distance, and the kill time relative to the current gun that makes another worth taking.
    /// </summary>
    const float Detour = 15, Arm = 3, Better = .85f;

    /// <summary>Maximum distance from barrel to enemy, minimum distance from barrel to bot, and seconds between two searches.</summary>
    const float Beside = 5, Away = 13, Tries = 1.5f;

    double noticed = double.PositiveInfinity, nextBarrel;
    ExplosiveBarrel? chosen;

    public void BeginAnew() => (noticed, chosen) = (double.PositiveInfinity, null);

    // ---- danger ----

    /// <summary>Position to run to, once the bot has noticed a danger, or null.</summary>
    public Vector3? Escape()
    {
        double now = World.Current.Time;
        var here = self.Object.Position;
        if (Dangers.Nearest(here) is not { } danger)
        {
            noticed = double.PositiveInfinity;
            return null;
        }
        noticed = Math.Min(noticed, now);
        if (now < noticed + skill.Notice) return null;
        var away = (here - danger.Position) with { Y = 0 };
        away = away.LengthSquared() > .1f ? Vector3.Normalize(away) : self.Object.Forward;
        foreach (float turn in (ReadOnlySpan<float>)[0, 50, -50, 110, -110])
        {
            var place = World.Current.Navigation.Nearest(danger.Position + Vector3.Transform(away,
                Rotations.Yaw(turn)) * (danger.Radius + 4));
            if (Vector3.Distance(place, danger.Position) > danger.Radius && Vector3.Distance(place, here) < danger.Radius * 2.5f)
                return place;
        }
        return null;
    }

    /// <summary>True if the next position isn't in a danger area.</summary>
    public bool Dares(Vector3? next) => next is not { } place || Dangers.Nearest(place) is null;

    // ---- pickups ----

    /// <summary>Position of a wanted pickup, or null. The bot takes it as soon as it is close enough.</summary>
    public Vector3? Fetch()
    {
        if (Nearest() is not { } wanted) return null;
        var place = wanted.Object.Position;
        if (Flat(place - self.Object.Position) > Arm) return place;
        wanted.TakeFor(self);
        return null;
    }

    Pickup? Nearest()
    {
        Pickup? best = null;
        float least = Detour;
        if (GunPickupManager.Instance is { } guns)
            foreach (var gun in guns.DroppedGuns) if (IsBetter(gun.WeaponId, gun.UpgradeLevel)) Compare(gun);
        if (CrateManager.Instance is { } crates)
            foreach (var crate in crates.Crates) if (crate.ActiveInMatch && IsWorthIt(crate.Items)) Compare(crate);
        return best;

        void Compare(Pickup thing)
        {
            var way = thing.Object.Position - self.Object.Position;
            if (MathF.Abs(way.Y) < 3 && Flat(way) < least) (least, best) = (Flat(way), thing);
        }
    }

    static float Flat(Vector3 way) => (way with { Y = 0 }).Length();

    bool IsWorthIt(CrateItemData[] items)
    {
        foreach (var (gift, value) in items)
            if (gift == CrateGiftItem.Guns && IsBetter(value, -1) || gift == CrateGiftItem.Medkit && self.PlayerHealth.HealthPercent < 60)
                return true;
        return false;
    }

    /// <summary>True for a primary gun that kills faster than the bot's own and needs no special handling.</summary>
    bool IsBetter(int weaponId, int level)
    {
        var gun = WeaponTable.Instance.GetWeaponUpgradeDataOf(weaponId);
        return gun.WeaponCategory is WeaponCategory.Primary or WeaponCategory.PremiumPrimary
            && gun.Kind is WeaponKind.Rifle or WeaponKind.Minigun or WeaponKind.Akimbo or WeaponKind.Blaster
            && self.WeaponManager.FindCarried(self.WeaponManager.Loadout.PrimaryGun) is { } own
            && gun.At(level).KillTime < own.Parameters.KillTime * Better;
    }

    // ---- barrels ----

    /// <summary>Barrel whose blast would hit the enemy, but not the bot or its team-mates. Cunning bots look for one more often.</summary>
    public Vector3? Barrel(PlayerManager enemy)
    {
        if (chosen.Exists() && World.Current.Time < nextBarrel && IsGood(chosen, enemy)) return Middle(chosen);
        chosen = null;
        if (World.Current.Time < nextBarrel || BarrelManager.Instance is not { } arena) return null;
        nextBarrel = World.Current.Time + Tries;
        if (World.Current.Random.NextSingle() > skill.Cunning + .15f) return null;
        foreach (ExplosiveBarrel barrel in arena.Barrels)
            if (IsGood(barrel, enemy))
            {
                chosen = barrel;
                return Middle(barrel);
            }
        return null;
    }

    static Vector3 Middle(ExplosiveBarrel barrel) => barrel.Object.Position + Vector3.UnitY;

    bool IsGood(ExplosiveBarrel barrel, PlayerManager enemy)
    {
        var place = Middle(barrel);
        if (barrel.HasExploded || Vector3.Distance(place, enemy.Object.Position) > Beside
            || Vector3.Distance(place, self.Object.Position) < Away || IsNearMates(place)) return false;
        var way = place - self.Eye;
        float length = way.Length();
        return World.Current.Physics.RayCast(self.Eye, way / length, length + 1, GameLayers.Solid, out var hit)
            && hit.Object == barrel.Object;
    }

    bool IsNearMates(Vector3 place)
    {
        foreach (var other in GameManager.Instance!.Players)
            if (other != self && other.Exists() && other.IsAlive() && !self.IsOpponentOf(other)
                && Vector3.Distance(other.Object.Position, place) < Explosive.Barrel.Radius) return true;
        return false;
    }
}
