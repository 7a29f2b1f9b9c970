using System.Numerics;

namespace Engine.Drawing;

/// <summary>The shape of a particle.</summary>
public enum Spark : byte { Glow, Smoke, Streak, Mark, Ring, Star }

/// <summary>One particle as it begins. Colours are linear and may be brighter than 1.</summary>
public record struct Particle(Vector3 Position, Vector3 Velocity, float Life, float Size, float EndSize, Vector4 Colour, Spark Shape, float Gravity = 0);

/// <summary>Short-lived things that are only light: they touch nothing and cost no objects.</summary>
public sealed class Effects
{
    /// <summary>At most so many at a time; what comes too many is left out.</summary>
    public const int MostParticles = 2048;

    public void Emit(in Particle particle) { }

    /// <summary>The bright line of a bullet, drawn from one point to the other at its speed.</summary>
    public void Tracer(Vector3 from, Vector3 to, Vector3 colour) { }

    /// <summary>A light for a moment.</summary>
    public void Flash(Vector3 position, Vector3 colour, float reach, float seconds) { }

    /// <summary>A mark on a surface: a bullet hole, a stain. The oldest go first.</summary>
    public void Mark(Vector3 position, Vector3 normal, float size, Vector4 colour) { }

    /// <summary>Nothing is left of the last round.</summary>
    public void Clear() { }
}
