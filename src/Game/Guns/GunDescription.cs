using Engine.Animation;
using Game.Core.Tables;

namespace Game.Guns;

/// <summary>What one kind of gun does its own way. Everything else is the same for all, in <see cref="Gun"/>.</summary>
/// <param name="Body">What the upper body does with it.</param>
/// <param name="RefillAt">The share of a reload after which the rounds are in the clip.</param>
/// <param name="Kick">Degrees that a shot throws the view up.</param>
/// <param name="AimFieldOfView">How much one sees through its sight.</param>
public sealed record GunDescription(AnimationSet Body, float RefillAt, float Kick, float AimFieldOfView, string ReadySound = "reload/bolt", string OutSound = "reload/out", string InSound = "reload/in")
{
    static readonly GunDescription rifle = new(AnimationSet.Gun, .65f, .55f, 42);

    static readonly Dictionary<WeaponKind, GunDescription> all = new()
    {
        [WeaponKind.Rifle] = rifle,
        [WeaponKind.Generic] = new(AnimationSet.Gun, .6f, .8f, 48),
    };

    /// <summary>A kind without a description of its own is handled like a rifle.</summary>
    public static GunDescription Of(WeaponKind kind) => all.GetValueOrDefault(kind, rifle);
}
