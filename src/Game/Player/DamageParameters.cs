namespace Game.Player;

public enum DamageType { Bullet, Explosion, Melee, Projectile, Particle, SelfInflicted }

/// <summary>Where a hit struck, as it is sent.</summary>
public static class HitZone
{
    public const int Armour = 1, Shield = 2, Head = 3, Other = 255;
}

/// <summary>One hit. The shooter may be missing: an explosion of the scenery.</summary>
public readonly record struct DamageParameters(float Damage, int DetectedAccessoryNo, int SourceId, PlayerManager? Shooter,
    DamageType DamageType);
