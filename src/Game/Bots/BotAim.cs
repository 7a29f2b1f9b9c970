using System.Numerics;
using Engine;
using Game.Core;
using Game.Core.Tables;
using Game.Match;
using Game.Modes;
using Game.Player;

namespace Game.Bots;

/// <summary>
/// Aims like a human: limited turn rate, an initial error that is larger while moving, and a delayed reaction to direction changes. Fires
/// when it assumes to be on target.
/// </summary>
sealed class BotAim(PlayerManager self, BotSkill skill)
{
    /// <summary>
    /// Extra error of the first shots in degrees, and its duration in seconds, so that players hear shots before one hits.
    /// </summary>
    const float InitialError = 7, WarningSeconds = .8f;

    /// <summary>Seconds without sight of the target after which the bot has to find its aim again.</summary>
    const float TrackingMemory = 3;

    /// <summary>Maximum error in degrees when the target is visible.</summary>
    const float MaxError = 17;

    readonly float swayOffset = World.Current.Random.NextSingle() * 50; // random offset, else all bots would sway in sync
    PlayerManager? previousTarget;
    Vector3 knownVelocity;
    float trackingTime, yawSpeed, pitchSpeed, glanceAngle;
    double nextGlance, nextBurst, lastTracked;
    int shotsInBurst, previousRounds;

    /// <summary>Turns the view in a direction.</summary>
    public void LookTowards(Vector3 direction, float speedFactor = .5f)
    {
        if (direction.LengthSquared() < 1e-4f) return;
        var angles = Rotations.Angles(Rotations.Towards(direction));
        TurnTo(angles.Y, angles.X, skill.TurnSpeed * speedFactor);
    }

    /// <summary>Looks around the next corner while walking, and to the sides now and then.</summary>
    public void LookAround(BotNavigation navigation)
    {
        if (navigation.NextWaypoint is not { } corner)
        {
            Glance(self.Object.Forward, 80);
            return;
        }
        var position = self.Object.Position;
        bool near = Vector3.Distance(corner, position) < 7;
        Glance((near && navigation.WaypointAfterNext is { } beyond ? beyond : corner) - position, near ? 12 : 38);
    }

    void Glance(Vector3 ahead, float maxAngle)
    {
        double now = World.Current.Time;
        if (now > nextGlance)
        {
            var random = World.Current.Random;
            glanceAngle = random.Next(3) == 0 ? (random.NextSingle() * 2 - 1) * maxAngle : 0;
            nextGlance = now + .5 + 1.3 * random.NextDouble();
        }
        LookTowards(Vector3.Transform(ahead with { Y = ahead.Y * .4f }, Rotations.Yaw(glanceAngle)), .45f);
    }

    void TurnTo(float yaw, float pitch, float speed)
    {
        float time = World.Current.FrameTime;
        var view = self.PlayerRotation;
        float yawLeft = Rotations.Wrap(yaw - view.Yaw), pitchLeft = pitch - view.Pitch;
        const float acceleration = 16;                            // turns accelerate and slow down smoothly
        yawSpeed = Smoothing.Approach(yawSpeed, Math.Clamp(yawLeft * 9, -speed, speed), acceleration, time);
        pitchSpeed = Smoothing.Approach(pitchSpeed, Math.Clamp(pitchLeft * 9, -speed, speed), acceleration, time);
        view.Rotate(MathF.Abs(yawSpeed * time) > MathF.Abs(yawLeft) ? yawLeft : yawSpeed * time,
            MathF.Abs(pitchSpeed * time) > MathF.Abs(pitchLeft) ? pitchLeft : pitchSpeed * time);
    }

    /// <summary>True once the first shots at this target, which go wide, are over.</summary>
    public bool HasWarned(PlayerManager target) => IsTracking(target) && trackingTime >= WarningSeconds;

    bool IsTracking(PlayerManager target) => target == previousTarget && World.Current.Time - lastTracked < TrackingMemory;

    /// <summary>Tracks the visible part of the target and fires in bursts.</summary>
    public void AimAndFire(PlayerManager target, Vector3 aimPoint)
    {
        double now = World.Current.Time;
        float time = World.Current.FrameTime;
        trackingTime = IsTracking(target) && self.Life.CanUseWeapons ? trackingTime + time : 0;
        (previousTarget, lastTracked) = (target, now);
        // Predicts the target's movement from its recent velocity, and lags slightly behind its own.
        knownVelocity += (target.Mover.Velocity - knownVelocity) * Smoothing.Share(1, time / skill.Notice);
        var direction = aimPoint + (knownVelocity - target.Mover.Velocity) * .12f - self.Mover.Velocity * .04f - self.Eye;
        float distance = direction.Length(), swayTime = (float)now * 1.1f + swayOffset;
        float errorFactor = ErrorAgainst(target);
        float error = Math.Min(MaxError, skill.Error * errorFactor * (1 - .67f * Math.Min(1, trackingTime / skill.SteadySeconds))
            * (1 + self.Mover.Velocity.Length() * .036f) + InitialError * Math.Max(0, 1 - trackingTime / WarningSeconds));
        var angles = Rotations.Angles(Rotations.Towards(direction));
        float yaw = angles.Y + error * MathF.Sin(swayTime * 1.7f) * (.6f + .4f * MathF.Sin(swayTime * .71f));
        TurnTo(yaw, angles.X + error * .55f * MathF.Sin(swayTime * 1.31f + 2), skill.TurnSpeed);
        float aimError = MathF.Abs(Rotations.Wrap(angles.Y - self.PlayerRotation.Yaw))
            + MathF.Abs(angles.X - self.PlayerRotation.Pitch) * .5f;
        if (now >= nextBurst && aimError < 2.2f + skill.Error * .8f + 55 / Math.Max(4, distance)) Fire(distance, errorFactor);
    }

    /// <summary>
    /// Factor for the aim error and the pauses between bursts. Bots aim better at people with a better gun than the free rifle, who would
    /// otherwise win nine of ten team matches. In Deathmatch, the bot in seat 1 then aims better at other bots, too. Otherwise the bots'
    /// kills would spread so evenly that this player would nearly always win. A second person takes this seat.
    /// </summary>
    float ErrorAgainst(PlayerManager target)
    {
        if (!target.IsBot) return MathF.Sqrt(RelativeKillTime(target));
        bool isRival = self.IsBot && self.Appearance.Seat == 1 && MatchSettings.Current.Mode is Deathmatch;
        if (!isRival || GameManager.Instance!.LocalPlayer.IfExists() is not { } person) return BotSkill.ErrorAgainstBots;
        // Free guns without upgrades make no difference, so that beginners' matches aren't harder.
        return Math.Min(BotSkill.ErrorAgainstBots, 2.5f * MathF.Pow(RelativeKillTime(person), 3));
    }

    /// <summary>Time to kill with the player's gun, relative to the free rifle. At most 1.</summary>
    static float RelativeKillTime(PlayerManager player)
    {
        const float strongestGun = .4f;
        float freeRifle = WeaponTable.Instance.Get(WeaponIds.StartingPrimary).DefaultParameters.KillTime;
        float killTime = player.WeaponManager.CurrentWeapon?.Parameters.KillTime ?? freeRifle;
        return Math.Clamp(killTime / freeRifle, strongestGun, 1);
    }

    /// <summary>Shoots at a stationary point.</summary>
    public void ShootAt(Vector3 point)
    {
        var direction = point - self.Eye;
        LookTowards(direction, 1);
        if (Vector3.Dot(self.PlayerRotation.Forward, Vector3.Normalize(direction)) > .9995f) Fire(direction.Length(), 1);
    }

    void Fire(float distance, float errorFactor)
    {
        self.WeaponManager.Gun.FireInput = true;
        int left = self.WeaponManager.Gun.ClipAmmo;
        if (left < previousRounds) shotsInBurst++;
        previousRounds = left;
        if (shotsInBurst < skill.Burst + (distance < 14 ? 5 : 0)) return;
        shotsInBurst = 0;
        nextBurst = World.Current.Time + (.25 + .5 * World.Current.Random.NextDouble() + distance * .008) * errorFactor;
    }
}
