using System.Numerics;

namespace Engine.Physics;

/// <summary>
/// The parts of bodies that only rays and blasts feel. They follow their objects once a frame and answer rays in closed
/// form: there are a hundred of them, and the solver need not know any.
/// </summary>
sealed class HitShapes
{
    struct Entry
    {
        public Collider collider;
        public Vector3 centre;
        public Quaternion turned;
        public float reach;
    }

    Entry[] entries = new Entry[128];
    int count;

    public void Add(Collider collider)
    {
        if (count == entries.Length) Array.Resize(ref entries, count * 2);
        entries[count] = new Entry { collider = collider };
        Follow(ref entries[count++]);
    }

    public void Take(Collider collider)
    {
        for (int i = 0; i < count; i++)
            if (entries[i].collider == collider)
            {
                Array.Copy(entries, i + 1, entries, i, --count - i);    // keeps the order, which others rely on
                entries[count] = default;
                return;
            }
    }

    public void Follow() { for (int i = 0; i < count; i++) Follow(ref entries[i]); }

    static void Follow(ref Entry e)
    {
        var thing = e.collider.Object;
        e.centre = thing.ToWorld(e.collider.Center);
        e.turned = thing.Rotation;
        e.reach = e.collider.Reach;
    }

    /// <summary>Improves the hit when one of these is nearer.</summary>
    public void Ray(Vector3 from, Vector3 direction, uint mask, SceneObject? ignore, ref RayHit hit, ref float nearest, List<RayHit>? all = null)
    {
        for (int i = 0; i < count; i++)
        {
            ref readonly var e = ref entries[i];
            if ((mask >> e.collider.Object.Layer & 1) == 0) continue;
            var to = e.centre - from;
            float along = Vector3.Dot(to, direction);
            if (along < -e.reach || along - e.reach > nearest || to.LengthSquared() - along * along > e.reach * e.reach) continue;
            if (ignore is not null && e.collider.Object.Root == ignore) continue;
            var back = Quaternion.Conjugate(e.turned);
            float distance = Shapes.Ray(e.collider, Vector3.Transform(-to, back), Vector3.Transform(direction, back), out var normal);
            if (distance < 0 || distance > nearest) continue;
            var found = new RayHit(e.collider, from + direction * distance, Vector3.Transform(normal, e.turned), distance);
            if (all is not null) { all.Add(found); continue; }
            nearest = distance;
            hit = found;
        }
    }

    public void Overlap(Vector3 centre, float radius, uint mask, List<Collider> found)
    {
        for (int i = 0; i < count; i++)
        {
            ref readonly var e = ref entries[i];
            if ((mask >> e.collider.Object.Layer & 1) == 0) continue;
            var local = Vector3.Transform(centre - e.centre, Quaternion.Conjugate(e.turned));
            if (Shapes.Distance(e.collider, local) <= radius) found.Add(e.collider);
        }
    }
}

/// <summary>Rays and distances for the three simple shapes, in the shape's own space.</summary>
static class Shapes
{
    /// <summary>How far along the ray it enters the shape; negative when it misses or begins inside.</summary>
    public static float Ray(Collider shape, Vector3 from, Vector3 direction, out Vector3 normal) => shape switch
    {
        SphereCollider s => Capsule(s.Radius, 0, from, direction, out normal),
        CapsuleCollider c => Capsule(c.Radius, Math.Max(0, c.Height / 2 - c.Radius), from, direction, out normal),
        BoxCollider b => Box(b.Size / 2, from, direction, out normal),
        _ => Miss(out normal),
    };

    static float Miss(out Vector3 normal) { normal = default; return -1; }

    static float Capsule(float radius, float half, Vector3 o, Vector3 d, out Vector3 normal)
    {
        normal = default;
        float nearest = float.MaxValue, axis = 0, r2 = radius * radius;
        var inner = new Vector3(o.X, o.Y - Math.Clamp(o.Y, -half, half), o.Z);
        if (inner.LengthSquared() <= r2) return -1;
        float a = d.X * d.X + d.Z * d.Z, b = o.X * d.X + o.Z * d.Z, c = o.X * o.X + o.Z * o.Z - r2;
        if (a > 1e-12f)
        {
            float q = b * b - a * c;
            if (q < 0) return -1;                                  // passes the endless cylinder, so the ends too
            float t = (-b - MathF.Sqrt(q)) / a, y = o.Y + t * d.Y;
            if (t >= 0 && MathF.Abs(y) <= half) (nearest, axis) = (t, y);
        }
        for (int end = -1; end <= 1 && nearest == float.MaxValue; end += 2)
        {
            float oy = o.Y - end * half, sb = b + oy * d.Y, q = sb * sb - (a + d.Y * d.Y) * (c + oy * oy);
            if (q < 0) continue;
            float t = (-sb - MathF.Sqrt(q)) / (a + d.Y * d.Y);
            float outside = (o.Y + t * d.Y) * end;
            if (t >= 0 && outside >= half) (nearest, axis) = (t, end * half);
        }
        if (nearest == float.MaxValue) return -1;
        var p = o + d * nearest;
        normal = new Vector3(p.X, p.Y - axis, p.Z) / radius;
        return nearest;
    }

    static float Box(Vector3 half, Vector3 o, Vector3 d, out Vector3 normal)
    {
        normal = default;
        float enter = float.MinValue, leave = float.MaxValue;
        for (int i = 0; i < 3; i++)
        {
            if (MathF.Abs(d[i]) < 1e-9f) { if (MathF.Abs(o[i]) > half[i]) return -1; continue; }
            float near = (-half[i] - o[i]) / d[i], far = (half[i] - o[i]) / d[i];
            if (near > far) (near, far) = (far, near);
            if (near > enter)
            {
                enter = near;
                normal = default;
                normal[i] = -MathF.Sign(d[i]);
            }
            leave = Math.Min(leave, far);
        }
        return enter > leave || enter < 0 ? -1 : enter;
    }

    /// <summary>From a point to the shape; 0 inside.</summary>
    public static float Distance(Collider shape, Vector3 p) => shape switch
    {
        SphereCollider s => Math.Max(0, p.Length() - s.Radius),
        CapsuleCollider c => Math.Max(0, (p with { Y = Beyond(p.Y, c.Height / 2 - c.Radius) }).Length() - c.Radius),
        BoxCollider b => new Vector3(Beyond(p.X, b.Size.X / 2), Beyond(p.Y, b.Size.Y / 2), Beyond(p.Z, b.Size.Z / 2)).Length(),
        _ => float.MaxValue,
    };

    static float Beyond(float value, float half) => value - Math.Clamp(value, -Math.Max(0, half), Math.Max(0, half));
}
