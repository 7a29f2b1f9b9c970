using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Core;
using Game.Match;
using Game.Player;

namespace Game.Weapons.Guns;

/// <summary>Laser sight: a thin beam from each muzzle to the aim point, visible to all players: blue for team-mates, else red.</summary>
sealed class LaserSights(SceneObject gun)
{
    const float MaxLength = 46, Width = .03f;
    static readonly Vector3 red = new(.9f, .05f, .03f), blue = new(.03f, .3f, .9f);

    readonly List<BeamView> beams = [];

    /// <summary>True while the weapon can shoot. The view model has no beam, only the crosshair.</summary>
    static bool IsVisible(PlayerManager player, Gun held) =>
        World.Current.Drawing.HasRenderer && player.Life.CanUseWeapons && !player.Aim.ViewModel.Exists() && !held.Handling.IsMelee
        && !held.IsDetonator && !held.IsPutAway && !held.IsReloading && !held.IsShieldRaised && !IsHiddenBySmoke(player);

    /// <summary>The part of the beam outside the smoke would lead to the player.</summary>
    static bool IsHiddenBySmoke(PlayerManager player) => GameManager.Instance?.LocalPlayer.IfExists() is { } viewer
        && viewer != player && viewer.IsAlive() && player.IsHiddenBySmokeFrom(viewer);

    public void Update(PlayerManager player, GunLook look)
    {
        int count = IsVisible(player, player.WeaponManager.Gun) ? look.Muzzles.Length : 0;
        while (beams.Count < count)
        {
            var laser = new SceneObject("laser") { Layer = gun.Layer }; // hidden together with the gun
            gun.Add(laser);
            beams.Add(laser.Attach(new BeamView { Width = Width }));
        }
        for (int i = 0; i < beams.Count; i++) beams[i].Enabled = i < count;
        if (count == 0) return;
        var (from, forward) = player.Aim.ShotRay;
        var end = World.Current.Physics.RayCast(from, forward, MaxLength, GameLayers.Shootable, out var hit, player.Object)
            ? hit.Point : from + forward * MaxLength;
        var colour = player.IsLocalTeammate ? blue : red;
        for (int i = 0; i < count; i++) (beams[i].From, beams[i].To, beams[i].Colour) = (gun.ToWorld(look.Muzzles[i]), end, colour);
    }
}
