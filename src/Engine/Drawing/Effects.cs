using System.Numerics;

namespace Engine.Drawing;

/// <summary>
/// Shape of a particle. Smoke, marks, drops and cases are alpha-blended; all others are additive. Streaks align with their
/// velocity, rings lie flat on the ground, and cartridge cases tumble.
/// </summary>
public enum ParticleShape : byte { Glow, Smoke, Streak, Mark, Ring, Star, Drop, Beam, Fire, Case }

/// <summary>Initial state of a particle. Colours are linear and may exceed 1.</summary>
public record struct Particle(Vector3 Position, Vector3 Velocity, float Life, float Size, float EndSize, Vector4 Colour,
    ParticleShape Shape, float Gravity = 0)
{
    internal float age;

    /// <summary>Exponential drag: the speed decays by this rate per second.</summary>
    public float Drag { get; init; } = 1.5f;

    /// <summary>Velocity of the object that the particle stays with. It doesn't decay or turn streaks.</summary>
    public Vector3 Drift { get; init; }

    /// <summary>Height of the ground on which the particle bounces.</summary>
    public float Floor { get; init; } = float.MinValue;

    /// <summary>Random value from 0 to 1 that makes each particle look different.</summary>
    public float Seed { readonly get; internal set; }

    /// <summary>Progress through the particle's lifetime, 0 to 1.</summary>
    public readonly float Age => Math.Min(1, age / Life);
    public readonly float SizeNow => Size + (EndSize - Size) * MathF.Sqrt(Age);
}

/// <summary>The visible trail of a bullet in flight.</summary>
public record struct Tracer(Vector3 From, Vector3 To, Vector3 Colour)
{
    internal float age;
    internal const float Speed = 340, Length = 13;

    public readonly float Head => Math.Min(Vector3.Distance(From, To), age * Speed + 7);
    public readonly float Tail => Math.Max(0, age * Speed + 7 - Length);
}

/// <summary>A decal such as a bullet hole or a stain. It moves and disappears with the object that it is on.</summary>
public readonly struct Decal(SceneObject surface, Vector3 position, Vector3 normal, float size, Vector4 colour)
{
    readonly Vector3 place = surface.ToLocal(position), direction = Vector3.Transform(normal, Quaternion.Conjugate(surface.Rotation));

    public Vector3 Position => surface.ToWorld(place);
    public Vector3 Normal => Vector3.Transform(direction, surface.Rotation);
    public float Size => surface.ActiveInHierarchy ? size : 0;
    public Vector4 Colour { get; init; } = colour;
}

/// <summary>A decal that fades out.</summary>
public record struct FadingDecal(Decal Decal, float SecondsLeft)
{
    internal const float Duration = 14;

    public readonly Decal Current => Decal with { Colour = Decal.Colour with { W = Decal.Colour.W * Math.Min(1, SecondsLeft / 4) } };
}

/// <summary>Short-lived visual effects without objects or collisions. Each kind has a maximum number; excess effects are dropped.</summary>
public sealed class Effects
{
    readonly Particle[] particles = new Particle[2048];
    readonly Tracer[] tracers = new Tracer[128];
    readonly Decal[] decals = new Decal[160];
    readonly FadingDecal[] fadingDecals = new FadingDecal[10];
    readonly (Lamp Lamp, float Left, float Life, int Source)[] flashes = new (Lamp, float, float, int)[16];
    readonly Random random = new(1);                              // separate, so that effects never influence a match
    int particleCount, tracerCount, decalCount, nextDecal, fadingDecalCount, flashCount;

    public ReadOnlySpan<Particle> Particles => particles.AsSpan(0, particleCount);
    public ReadOnlySpan<Tracer> Tracers => tracers.AsSpan(0, tracerCount);
    public ReadOnlySpan<Decal> Decals => decals.AsSpan(0, decalCount);
    public ReadOnlySpan<FadingDecal> FadingDecals => fadingDecals.AsSpan(0, fadingDecalCount);
    public int FlashCount => flashCount;

    /// <summary>Light of a flash, which fades with its age, slowly at first.</summary>
    public Lamp FlashLamp(int i)
    {
        float left = flashes[i].Left / flashes[i].Life;
        return flashes[i].Lamp with { Colour = flashes[i].Lamp.Colour * (left * (2 - left)) };
    }

    public void Emit(in Particle particle)
    {
        if (particleCount < particles.Length && particle.Life > 0)
            particles[particleCount++] = particle with { age = 0, Seed = random.NextSingle() };
    }

    /// <summary>
    /// Emits several particles that fly apart. Each deviates from the given velocity by up to a maximum, and varies in lifetime
    /// and size.
    /// </summary>
    public void Burst(in Particle particle, int count, float spread)
    {
        for (int i = 0; i < count; i++)
        {
            var offset = new Vector3(Around(1), Around(1), Around(1));
            float size = 1 + Around(.4f);
            Emit(particle with
            {
                Velocity = particle.Velocity * (1 + Around(.3f)) + offset * spread,
                Life = particle.Life * (1 + Around(.35f)), Size = particle.Size * size, EndSize = particle.EndSize * size,
            });
        }
        float Around(float max) => (random.NextSingle() * 2 - 1) * max;
    }

    /// <summary>Draws a bullet trail that moves from one point to the other.</summary>
    public void Tracer(Vector3 from, Vector3 to, Vector3 colour)
    {
        if (tracerCount < tracers.Length) tracers[tracerCount++] = new Tracer(from, to, colour);
    }

    /// <summary>A short flash of light.</summary>
    /// <param name="source">
    /// Id of the object that emits it. Its next flash replaces this one, so that rapid flashes become a steady light.
    /// </param>
    public void Flash(Vector3 position, Vector3 colour, float range, float seconds, int source = 0)
    {
        int i = 0;
        while (i < flashCount && (source == 0 || flashes[i].Source != source)) i++;
        if (i == flashes.Length) return;
        flashes[i] = (new Lamp(position, range, colour), seconds, seconds, source);
        flashCount = Math.Max(flashCount, i + 1);
    }

    /// <summary>Adds a decal such as a bullet hole. Replaces the oldest one at the limit.</summary>
    public void AddDecal(SceneObject surface, Vector3 position, Vector3 normal, float size, Vector4 colour)
    {
        decals[nextDecal] = new Decal(surface, position, normal, size, colour);
        decalCount = Math.Max(decalCount, nextDecal + 1);
        nextDecal = (nextDecal + 1) % decals.Length;
    }

    /// <summary>Adds a decal that fades out. Dropped if there are already ten.</summary>
    public void AddFadingDecal(SceneObject surface, Vector3 position, Vector3 normal, float size, Vector4 colour)
    {
        if (fadingDecalCount < fadingDecals.Length)
            fadingDecals[fadingDecalCount++] = new(new(surface, position, normal, size, colour), FadingDecal.Duration);
    }

    /// <summary>Removes all effects.</summary>
    public void Clear()
    {
        particleCount = tracerCount = decalCount = nextDecal = fadingDecalCount = flashCount = 0;
        Array.Clear(decals);                                      // they would keep the old scene in memory
        Array.Clear(fadingDecals);
    }

    internal void Step(float time)
    {
        for (int i = 0; i < particleCount; i++)
        {
            ref var p = ref particles[i];
            p.age += time;
            if (p.age >= p.Life)
            {
                particles[i--] = particles[--particleCount];
                continue;
            }
            p.Position += (p.Velocity + p.Drift) * time;
            p.Velocity = (p.Velocity - new Vector3(0, p.Gravity * time, 0)) * MathF.Exp(-p.Drag * time);
            if (p.Position.Y >= p.Floor || p.Velocity.Y >= 0) continue;
            p.Position = p.Position with { Y = p.Floor };
            p.Velocity *= new Vector3(.6f, -.35f, .6f);
        }
        for (int i = 0; i < tracerCount; i++)
        {
            ref var t = ref tracers[i];
            t.age += time;
            if (t.Tail >= Vector3.Distance(t.From, t.To)) tracers[i--] = tracers[--tracerCount];
        }
        for (int i = 0; i < fadingDecalCount; i++)
        {
            fadingDecals[i].SecondsLeft -= time;
            if (fadingDecals[i].SecondsLeft <= 0) fadingDecals[i--] = fadingDecals[--fadingDecalCount];
        }
        for (int i = 0; i < flashCount; i++)
        {
            flashes[i].Left -= time;
            if (flashes[i].Left <= 0) flashes[i--] = flashes[--flashCount];
        }
    }
}
