using System.Numerics;
using Engine;
using Game.Core;
using Game.Match;
using Game.Player;
using Game.Weapons.Thrown;

namespace Game.Campaign.Bots;

/// <summary>Now and then it throws a grenade to where somebody has gone into hiding.</summary>
sealed class BotThrows(PlayerManager self, BotSkill skill)
{
    const float Nearest = 19, Farthest = 36, Steady = .999f, GivesUp = 1.5f, Spares = 12, Astray = 6;

    double next, until;
    Vector3 aim;

    /// <summary>A new life: not at once.</summary>
    public void BeginAnew() => next = World.Current.Time + Wait(8);

    double Wait(float least) => least + 22 * World.Current.Random.NextDouble() * (1.4f - skill.Courage);

    /// <summary>True while it is at it: it then looks where it throws.</summary>
    public bool ThrowAt(PlayerManager hidden, Vector3 place, BotHands hands)
    {
        double now = World.Current.Time;
        var thrower = self.WeaponManager.GrenadeThrower;
        if (now < next || thrower.IsThrowing) return thrower.IsThrowing;
        if (until < now - 1)
        {
            until = now + GivesUp;
            var random = World.Current.Random;
            aim = place + new Vector3(random.NextSingle() * 2 - 1, 0, random.NextSingle() * 2 - 1) * Astray;
        }
        if (now > until || !IsWorthIt(hidden, place) || GrenadeThrower.DirectionTo(self.Eye, aim) is not { } way
            || !GrenadeThrower.IsFree(self.Eye, way))
        {
            next = now + 2;
            return false;
        }
        hands.LookTowards(way, 1);
        if (Vector3.Dot(self.PlayerRotation.Ahead, way) < Steady || !thrower.Throw(DataManager.GrenadeId)) return true;
        next = now + Wait(14) * (hidden.IsAI ? 1 : skill.Mercy * skill.Mercy);
        return true;
    }

    /// <summary>Far enough for itself, near enough for its arm, and none of its own side there.</summary>
    bool IsWorthIt(PlayerManager hidden, Vector3 place)
    {
        float distance = Vector3.Distance(self.Object.Position, place);
        if (distance is < Nearest or > Farthest) return false;
        foreach (var other in GameManager.Instance!.Players)
            if (other != hidden && other != self && other.Exists() && !self.CanFire(other)
                && Vector3.Distance(other.Object.Position, place) < Spares)
                return false;
        return true;
    }
}
