using System.Numerics;

namespace Engine.Drawing;

/// <summary>The shape of a particle. Smoke, marks and drops cover what is behind them, all others add their light to it.</summary>
public enum Spark : byte { Glow, Smoke, Streak, Mark, Ring, Star, Drop, Beam }

/// <summary>One particle as it begins. Colours are linear and may be brighter than 1.</summary>
public record struct Particle(Vector3 Position, Vector3 Velocity, float Life, float Size, float EndSize, Vector4 Colour, Spark Shape, float Gravity = 0)
{
    internal float age;

    /// <summary>0 when it begins, 1 when it ends.</summary>
    public readonly float Age => Math.Min(1, age / Life);
    public readonly float SizeNow => Size + (EndSize - Size) * MathF.Sqrt(Age);
}

/// <summary>The bright line of a bullet on its way.</summary>
public record struct Tracer(Vector3 From, Vector3 To, Vector3 Colour)
{
    internal float age;
    internal const float Speed = 340, Length = 13;

    public readonly float Head => Math.Min(Vector3.Distance(From, To), age * Speed + 7);
    public readonly float Tail => Math.Max(0, age * Speed + 7 - Length);
}

/// <summary>A hole or a stain on a surface.</summary>
public record struct SurfaceMark(Vector3 Position, Vector3 Normal, float Size, Vector4 Colour);

/// <summary>Short-lived things that are only light: they touch nothing and cost no objects. What comes too many is left out.</summary>
public sealed class Effects
{
    readonly Particle[] particles = new Particle[2048];
    readonly Tracer[] tracers = new Tracer[128];
    readonly SurfaceMark[] marks = new SurfaceMark[160];
    readonly (Lamp Lamp, float Left, float Life)[] flashes = new (Lamp, float, float)[16];
    int particleCount, tracerCount, markCount, nextMark, flashCount;

    public ReadOnlySpan<Particle> Particles => particles.AsSpan(0, particleCount);
    public ReadOnlySpan<Tracer> Tracers => tracers.AsSpan(0, tracerCount);
    public ReadOnlySpan<SurfaceMark> Marks => marks.AsSpan(0, markCount);
    public int FlashCount => flashCount;

    /// <summary>A flash as a light; it fades as it ages.</summary>
    public Lamp Flashing(int i) => flashes[i].Lamp with { Colour = flashes[i].Lamp.Colour * (flashes[i].Left / flashes[i].Life) };

    public void Emit(in Particle particle)
    {
        if (particleCount < particles.Length && particle.Life > 0) particles[particleCount++] = particle with { age = 0 };
    }

    /// <summary>The bright line of a bullet, drawn from one point to the other at its speed.</summary>
    public void Tracer(Vector3 from, Vector3 to, Vector3 colour)
    {
        if (tracerCount < tracers.Length) tracers[tracerCount++] = new Tracer(from, to, colour);
    }

    /// <summary>A light for a moment.</summary>
    public void Flash(Vector3 position, Vector3 colour, float reach, float seconds)
    {
        if (flashCount < flashes.Length) flashes[flashCount++] = (new Lamp(position, reach, colour), seconds, seconds);
    }

    /// <summary>A mark on a surface: a bullet hole, a stain. The oldest go first.</summary>
    public void Mark(Vector3 position, Vector3 normal, float size, Vector4 colour)
    {
        marks[nextMark] = new SurfaceMark(position, normal, size, colour);
        markCount = Math.Max(markCount, nextMark + 1);
        nextMark = (nextMark + 1) % marks.Length;
    }

    /// <summary>Nothing is left of the last round.</summary>
    public void Clear() => particleCount = tracerCount = markCount = nextMark = flashCount = 0;

    internal void Step(float time)
    {
        for (int i = 0; i < particleCount; i++)
        {
            ref var p = ref particles[i];
            p.age += time;
            if (p.age >= p.Life) { particles[i--] = particles[--particleCount]; continue; }
            p.Position += p.Velocity * time;
            p.Velocity = (p.Velocity - new Vector3(0, p.Gravity * time, 0)) * MathF.Exp(-1.5f * time);
        }
        for (int i = 0; i < tracerCount; i++)
        {
            ref var t = ref tracers[i];
            t.age += time;
            if (t.Tail >= Vector3.Distance(t.From, t.To)) tracers[i--] = tracers[--tracerCount];
        }
        for (int i = 0; i < flashCount; i++)
        {
            flashes[i].Left -= time;
            if (flashes[i].Left <= 0) flashes[i--] = flashes[--flashCount];
        }
    }
}
