using System.Numerics;
using Engine;
using Game.Player;

namespace Game.Campaign.Bots;

/// <summary>Aims like a person: it turns only so fast, is off at first, and fires when it believes to be on the target.</summary>
sealed class BotHands(PlayerManager self, BotSkill skill)
{
    float tracked, right, down;
    PlayerManager? last;
    int shots;
    double pause;
    readonly float own = World.Current.Random.NextSingle() * 50;

    /// <summary>Looks that way, without haste.</summary>
    public void LookTowards(Vector3 direction, float haste = .45f)
    {
        if (direction.LengthSquared() < 1e-4f) return;
        var wanted = Turn.Angles(Turn.Towards(direction));
        TurnTo(wanted.Y, wanted.X, skill.TurnSpeed * haste);
    }

    void TurnTo(float yaw, float pitch, float speed)
    {
        float time = World.Current.FrameTime;
        var view = self.PlayerRotation;
        float way = Turn.Wrap(yaw - view.Yaw), up = pitch - view.Pitch;
        // A hand starts and ends a turn softly.
        Ease(ref right, Math.Clamp(way * 9, -speed, speed), time);
        Ease(ref down, Math.Clamp(up * 9, -speed, speed), time);
        view.Rotate(MathF.Abs(right * time) > MathF.Abs(way) ? way : right * time, MathF.Abs(down * time) > MathF.Abs(up) ? up : down * time);
    }

    static void Ease(ref float value, float target, float time) => value += (target - value) * (1 - MathF.Exp(-16 * time));

    /// <summary>Follows the target and fires at it in bursts.</summary>
    public void Fight(PlayerManager target)
    {
        float time = World.Current.FrameTime;
        double now = World.Current.Time;
        tracked = target == last ? tracked + time : 0;
        last = target;
        float error = skill.Error * (1 - .67f * Math.Min(1, tracked / skill.Steadies)) * (1 + target.Mover.Velocity.Length() * .05f);
        var way = target.Chest + target.Mover.Velocity * .04f - self.Eye;
        float distance = way.Length(), wander = (float)now * 1.1f + own;
        var wanted = Turn.Angles(Turn.Towards(way));
        float yaw = wanted.Y + error * MathF.Sin(wander * 1.7f) * (.6f + .4f * MathF.Sin(wander * .71f));
        float pitch = wanted.X + error * .55f * MathF.Sin(wander * 1.31f + 2);
        TurnTo(yaw, pitch, skill.TurnSpeed);
        float off = MathF.Abs(Turn.Wrap(wanted.Y - self.PlayerRotation.Yaw)) + MathF.Abs(wanted.X - self.PlayerRotation.Pitch) * .5f;
        float believed = 2.2f + skill.Error * .8f + 55 / Math.Max(4, distance);
        if (now < pause || off > believed) return;
        int before = self.WeaponManager.CurrentWeapon?.CurrentAmmo ?? 0;
        self.WeaponManager.Gun.FireInput = true;
        if (before != lastAmmo) { lastAmmo = before; shots++; }
        if (shots < skill.Burst + (distance < 14 ? 5 : 0)) return;
        shots = 0;
        pause = now + .25 + .5 * World.Current.Random.NextDouble() + distance * .008;
    }

    int lastAmmo;
}
