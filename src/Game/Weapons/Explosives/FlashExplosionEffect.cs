using System.Numerics;
using Engine;
using Game.Core;
using Game.Match;

namespace Game.Weapons.Explosives;

/// <summary>A flash that blinds players, longer the nearer they are. Turning away to either side protects; a wall doesn't.</summary>
public static class FlashExplosionEffect
{
    public const float Reach = 30;
    /// <summary>Degrees from the line of sight to the flash from which on a player is spared.</summary>
    const float Aside = 45;

    public static void Blind(World world, Vector3 place)
    {
        world.Sound.PlayAt("Flash", place);
        if (GameManager.Instance is not { } match) return;
        foreach (var player in match.Players)
        {
            if (!player.Exists() || !player.IsAlive()) continue;
            var way = place - player.Object.Position;
            float aside = MathF.Abs(Turn.Wrap(Turn.Angles(Turn.Towards(way)).Y - player.PlayerRotation.Yaw)),
                seconds = (1 - way.Length() / Reach) * DataManager.FlashBombEffectTime;
            if (aside >= Aside || seconds <= 0) continue;
            if (player.IsDriven) player.Blind(seconds);
        }
    }
}
