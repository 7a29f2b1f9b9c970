namespace Game.Player;

/// <summary>Body zones a hit can land on, with their network values.</summary>
public static class HitZone
{
    public const int Armour = 1, Shield = 2, Head = 3, Other = 255;
}

/// <summary>A single hit. Shooter is null if no player caused it.</summary>
public readonly record struct DamageInfo(float Damage, int Zone, int WeaponId, PlayerManager? Shooter);
