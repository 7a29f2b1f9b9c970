using System.Numerics;
using Engine;
using Game.Core.Messages;

namespace Game.Player.Movement;

/// <summary>Position, view and stance of a player at a time of their own device's clock. Life counts respawns and teleports.</summary>
readonly record struct MovementState(double Time, Vector3 Position, float Yaw, float Pitch, Stance Stance, int Life)
{
    public bool IsAlive => (Stance & Stance.Alive) != 0;
}

[Flags]
enum Stance : byte { None = 0, Alive = 1, Crouching = 2, Climbing = 4, InAir = 8, ShieldRaised = 16 }

/// <summary>Network form of a <see cref="MovementState"/>, packed into 12 bytes.</summary>
readonly record struct MovementSample(int Ground, int HeightAndYaw, int Rest) : IBlittable
{
    /// <summary>Quantisation steps per unit, per degree and per second: 1 cm, 1/182 degree, 4 ms.</summary>
    const float PositionSteps = 100, AngleSteps = 32767 / 180f, TimeSteps = 250;

    public static MovementSample Of(PlayerManager player, double now)
    {
        var (position, controller) = (player.Object.Position * PositionSteps, player.PlayerController);
        var (pitch, yaw) = player.Aim.ShownView;
        var stance = (player.IsAlive() ? Stance.Alive : 0) | (controller.IsCrouching ? Stance.Crouching : 0)
            | (controller.IsClimbing ? Stance.Climbing : 0) | (player.Mover.Grounded ? 0 : Stance.InAir)
            | (player.WeaponManager.IsShieldRaised ? Stance.ShieldRaised : 0);
        return new(Pack(position.X, position.Z), Pack(position.Y, Rotations.Wrap(yaw) * AngleSteps),
            (byte)(sbyte)MathF.Round(pitch) | (int)stance << 8 | (player.Life.Number & 7) << 13 | (int)(long)(now * TimeSteps) << 16);
    }

    static int Pack(float low, float high) => (ushort)(short)MathF.Round(low) | (int)MathF.Round(high) << 16;

    public Vector3 Position => new Vector3((short)Ground, (short)HeightAndYaw, Ground >> 16) / PositionSteps;

    /// <summary>Seconds from another sample to this one. The clock wraps every 262 seconds, so both must be close in time.</summary>
    public double SecondsSince(in MovementSample other) => (short)((Rest >> 16) - (other.Rest >> 16)) / TimeSteps;

    public MovementState At(double time) =>
        new(time, Position, (HeightAndYaw >> 16) / AngleSteps, (sbyte)Rest, (Stance)(Rest >> 8 & 31), Rest >> 13 & 7);
}
