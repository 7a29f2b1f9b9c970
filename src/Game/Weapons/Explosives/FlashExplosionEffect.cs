using System.Numerics;
using Engine;
using Game.Core;
using Game.Match;

namespace Game.Weapons.Explosives;

/// <summary>A light that blinds, the longer the nearer one is; only who has it well to his right is spared.</summary>
public static class FlashExplosionEffect
{
    public const float Reach = 30;
    const float Aside = 45;

    public static void Blind(World world, Vector3 place)
    {
        world.Sound.PlayAt("Flash", place);
        if (GameManager.Instance is not { } match) return;
        foreach (var player in match.Players)
        {
            if (!player.Exists() || !player.IsAlive()) continue;
            var way = place - player.Object.Position;
            float right = Turn.Wrap(Turn.Angles(Turn.Towards(way)).Y - player.PlayerRotation.Yaw),
                seconds = (1 - way.Length() / Reach) * DataManager.FlashBombEffectTime;
            if (right >= Aside || seconds <= 0) continue;
            if (player.IsDriven) player.Blind(seconds);
        }
    }
}
