using System.Numerics;
using Engine.Animation;
using Engine.Drawing;

namespace Game.Guns;

/// <summary>
/// How a weapon looks and where it is held, along z with the muzzle ahead. Content offers one as "Gun/" and the weapon's id.
/// </summary>
public sealed record GunLook(Mesh Body, Mesh Magazine, Vector3 MagazinePlace, Vector3 Muzzle, Vector3 Ejection, Grip Grip, float SightHeight = .24f)
{
    /// <summary>Stands for a weapon that nobody has modelled.</summary>
    public static GunLook Of(int weaponId) => Engine.Resources.Load<GunLook>("Gun/" + weaponId) ?? Engine.Resources.Load<GunLook>("Gun/0") ?? none;

    static readonly Mesh nothing = new([], []);
    static readonly GunLook none = new(nothing, nothing, default, new(0, 0, .8f), default, Grip.Rifle);
}
