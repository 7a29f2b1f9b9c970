using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Core;
using Game.Player;

namespace Game.Weapons.Guns;

/// <summary>Laser sight: a thin red beam from each muzzle to the aim point, visible to all players.</summary>
sealed class LaserLines(SceneObject gun)
{
    const float Longest = 46, Width = .03f;
    static readonly Vector3 light = new(.9f, .05f, .03f);

    readonly List<BeamView> lines = [];

    /// <summary>True while the weapon can shoot. In first person, the crosshair replaces the beam.</summary>
    static bool Shines(PlayerManager player, Gun held) =>
        World.Current.Drawing.HasRenderer && player.Life.CanUseWeapons && !player.PlayerViewManager.IsFPSViewActive
        && !held.Description.IsMelee && !held.IsPutAway && !held.IsReloading && !held.IsGuarding;

    public void Follow(PlayerManager player, GunLook look)
    {
        int count = Shines(player, player.WeaponManager.Gun) ? look.Muzzles.Length : 0;
        while (lines.Count < count) lines.Add(gun.Add("laser").Attach(new BeamView { Width = Width, Colour = light }));
        for (int i = 0; i < lines.Count; i++) lines[i].Enabled = i < count;
        if (count == 0) return;
        var (from, ahead) = player.PlayerViewManager.Aim;
        var end = World.Current.Physics.RayCast(from, ahead, Longest, GameLayers.Shootable, out var hit, player.Object)
            ? hit.Point : from + ahead * Longest;
        for (int i = 0; i < count; i++) (lines[i].From, lines[i].To) = (gun.ToWorld(look.Muzzles[i]), end);
    }
}
