using System.Numerics;
using Engine;
using Game.Core;
using Game.Match;

namespace Game.Weapons.Explosives;

/// <summary>Flashbang: blinds players, longer the nearer they are. Looking away protects; walls don't.</summary>
public static class Flashbang
{
    public const float Radius = 30;

    /// <summary>Degrees between view direction and flash above which a player isn't blinded.</summary>
    const float MaxViewAngle = 45;

    /// <summary>Distance to a player's chest below which looking away doesn't protect: it explodes on or beneath them.</summary>
    const float ContactDistance = 2.5f;

    public static void BlindPlayers(World world, Vector3 position)
    {
        world.Sound.PlayAt("Flash", position);
        if (GameManager.Instance is not { } match) return;
        foreach (var player in match.Players)
        {
            if (!player.Exists() || !player.IsOwned || !player.IsAlive() || player.WeaponManager.IsShieldedFrom(position)) continue;
            var offset = position - player.Object.Position;
            float angle = MathF.Abs(Rotations.Wrap(Rotations.Angles(Rotations.Towards(offset)).Y - player.PlayerRotation.Yaw)),
                seconds = (1 - offset.Length() / Radius) * GameBalance.FlashbangSeconds;
            bool isSeen = angle < MaxViewAngle || Vector3.Distance(position, player.Chest) < ContactDistance;
            if (isSeen && seconds > 0) player.Blind(seconds);
        }
    }
}
