using System.Numerics;
using Engine;
using Game.Arena;
using Game.Core;
using Game.Core.Tables;
using Game.Match;
using Game.Player;
using Game.Weapons.Explosives;
using Game.Weapons.Scenery;

namespace Game.Bots;

/// <summary>
/// How a bot uses its surroundings: it runs from explosives, picks up better guns and crates nearby, and shoots explosive barrels next to
/// enemies.
/// </summary>
sealed class BotSurroundings(PlayerManager self, BotSkill skill)
{
    /// <summary>
    /// Maximum detour in units, pickup distance, and the kill time relative to the current gun that makes another worth taking.
    /// </summary>
    const float MaxDetour = 15, PickupRange = 3, MinImprovement = .85f;

    /// <summary>Maximum distance from barrel to enemy, minimum distance from barrel to bot, and seconds between two searches.</summary>
    const float MaxEnemyDistance = 5, MinOwnDistance = 13, BarrelInterval = 1.5f;

    double noticedAt = double.PositiveInfinity, nextBarrel;
    ExplosiveBarrel? chosenBarrel;

    public void Reset() => (noticedAt, chosenBarrel) = (double.PositiveInfinity, null);

    // ---- danger ----

    /// <summary>Position to run to, once the bot has noticed a danger, or null.</summary>
    public Vector3? FindEscape()
    {
        double now = World.Current.Time;
        var position = self.Object.Position;
        if (Dangers.Nearest(position, self) is not { } danger)
        {
            noticedAt = double.PositiveInfinity;
            return null;
        }
        noticedAt = Math.Min(noticedAt, now);
        if (now < noticedAt + skill.Notice) return null;
        var away = (position - danger.Position) with { Y = 0 };
        away = away.LengthSquared() > .1f ? Vector3.Normalize(away) : self.Object.Forward;
        foreach (float angle in (ReadOnlySpan<float>)[0, 50, -50, 110, -110])
        {
            var target = World.Current.Navigation.Nearest(danger.Position + Vector3.Transform(away,
                Rotations.Yaw(angle)) * (danger.Radius + 4));
            if (Vector3.Distance(target, danger.Position) > danger.Radius && Vector3.Distance(target, position) < danger.Radius * 2.5f)
                return target;
        }
        return null;
    }

    /// <summary>True if the next waypoint isn't in a danger area.</summary>
    public bool IsSafe(Vector3? next) => next is not { } target || Dangers.Nearest(target, self) is null;

    // ---- pickups ----

    /// <summary>Position of a wanted pickup, or null. The bot takes it as soon as it is close enough.</summary>
    public Vector3? FindPickup()
    {
        if (Nearest() is not { } pickup) return null;
        var target = pickup.Object.Position;
        if (HorizontalLength(target - self.Object.Position) > PickupRange) return target;
        pickup.TakeFor(self);
        return null;
    }

    Pickup? Nearest()
    {
        Pickup? best = null;
        float shortest = MaxDetour;
        if (GunPickupManager.Instance is { } guns)
            foreach (var gun in guns.DroppedGuns) if (IsBetter(gun.WeaponId, gun.UpgradeLevel)) Compare(gun);
        if (CrateManager.Instance is { } crates)
            foreach (var crate in crates.Crates) if (crate.ActiveInMatch && IsWorthIt(crate.Items)) Compare(crate);
        return best;

        void Compare(Pickup pickup)
        {
            float distance = HorizontalLength(pickup.Object.Position - self.Object.Position);
            if (pickup.IsOnFloorOf(self) && distance < shortest) (shortest, best) = (distance, pickup);
        }
    }

    static float HorizontalLength(Vector3 offset) => (offset with { Y = 0 }).Length();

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
        var gun = WeaponTable.Instance.Get(weaponId);
        return gun.WeaponCategory is WeaponCategory.Primary or WeaponCategory.PremiumPrimary
            && gun.Kind is WeaponKind.Rifle or WeaponKind.Minigun or WeaponKind.Akimbo or WeaponKind.Blaster
            && self.WeaponManager.FindCarried(self.WeaponManager.Loadout.PrimaryGun) is { } own
            && gun.At(level).KillTime < own.Parameters.KillTime * MinImprovement;
    }

    // ---- barrels ----

    /// <summary>Barrel whose blast would hit the enemy, but not the bot or its team-mates. Cunning bots look for one more often.</summary>
    public Vector3? FindBarrel(PlayerManager enemy)
    {
        if (chosenBarrel.Exists() && World.Current.Time < nextBarrel && IsGoodBarrel(chosenBarrel, enemy)) return CentreOf(chosenBarrel);
        chosenBarrel = null;
        if (World.Current.Time < nextBarrel || BarrelManager.Instance is not { } arena) return null;
        nextBarrel = World.Current.Time + BarrelInterval;
        if (World.Current.Random.NextSingle() > skill.Cunning + .15f) return null;
        foreach (var barrel in arena.Barrels)
            if (IsGoodBarrel(barrel, enemy))
            {
                chosenBarrel = barrel;
                return CentreOf(barrel);
            }
        return null;
    }

    static Vector3 CentreOf(ExplosiveBarrel barrel) => barrel.Object.Position + Vector3.UnitY;

    bool IsGoodBarrel(ExplosiveBarrel barrel, PlayerManager enemy)
    {
        var target = CentreOf(barrel);
        if (barrel.HasExploded || Vector3.Distance(target, enemy.Object.Position) > MaxEnemyDistance
            || Vector3.Distance(target, self.Object.Position) < MinOwnDistance || IsNearTeammates(target)) return false;
        var offset = target - self.Eye;
        float length = offset.Length();
        return World.Current.Physics.RayCast(self.Eye, offset / length, length + 1, GameLayers.Solid, out var hit)
            && hit.Object == barrel.Object;
    }

    bool IsNearTeammates(Vector3 target)
    {
        foreach (var other in GameManager.Instance!.Players)
            if (other != self && other.Exists() && other.IsAlive() && !self.IsOpponentOf(other)
                && Vector3.Distance(other.Object.Position, target) < Explosive.Barrel.Radius) return true;
        return false;
    }
}
