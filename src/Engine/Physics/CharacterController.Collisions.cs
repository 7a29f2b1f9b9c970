using System.Numerics;

namespace Engine.Physics;

/// <summary>Collision response: sweeping, sliding, steps and slopes.</summary>
public sealed partial class CharacterController
{
    Vector3 MoveOnGround(Vector3 feet, Vector3 displacement)
    {
        var flat = displacement with { Y = 0 };
        var along = flat - GroundNormal * Vector3.Dot(flat, GroundNormal);
        if (along.LengthSquared() > 1e-12f) along *= flat.Length() / along.Length();
        return SnapToGround(Slide(feet, along, mayStep: true), StepHeight);
    }

    Vector3 MoveInAir(Vector3 feet, Vector3 displacement)
    {
        Grounded = false;
        feet = Slide(feet, displacement with { Y = 0 }, mayStep: false);
        feet = Slide(feet, new(0, displacement.Y, 0), mayStep: false);
        return displacement.Y > 0 ? feet : SnapToGround(feet, Skin * 2);
    }

    /// <summary>Finds the ground below and snaps to it.</summary>
    Vector3 SnapToGround(Vector3 feet, float range)
    {
        Grounded = Sweep(feet, -Vector3.UnitY, range + Skin, out var ground) && IsWalkable(ground, out _);
        if (!Grounded) return feet;
        IsWalkable(ground, out var normal);
        GroundNormal = normal;
        return feet - Vector3.UnitY * Math.Max(0, ground.Distance - Skin);
    }

    bool Sweep(Vector3 feet, Vector3 direction, float length, out RayHit hit) =>
        Query.Sweep(Object, CapRadius, HalfLength, feet + Center, direction, length, Mask, out hit);

    /// <summary>Distance the capsule may travel towards a surface while keeping the skin width.</summary>
    static float Travel(in RayHit hit, Vector3 direction) =>
        Math.Max(0, hit.Distance - Skin / Math.Max(.2f, -Vector3.Dot(direction, hit.Normal)));

    /// <summary>Tests the normal of the surface itself. At an edge, the capsule's round bottom would report a slanted one.</summary>
    bool IsWalkable(in RayHit hit, out Vector3 normal)
    {
        normal = hit.Normal;
        if (normal.Y >= MinGroundNormalY) return true;
        if (normal.Y <= .02f) return false;
        var outwards = Vector3.Normalize(new Vector3(-normal.X, 0, -normal.Z));
        var above = hit.Point + outwards * .04f + Vector3.UnitY * .1f;
        if (!Query.RayCast(QueryPurpose.Movement, above, -Vector3.UnitY, .2f, Mask, Object, out var below)
            || below.Normal.Y < MinGroundNormalY) return false;
        normal = below.Normal;
        return true;
    }

    /// <summary>
    /// Sweeps and slides along obstacles until the movement is used up. Two planes leave the direction of their crease; three
    /// stop it.
    /// </summary>
    Vector3 Slide(Vector3 feet, Vector3 movement, bool mayStep)
    {
        Vector3 first = default, second = default, start = movement;
        int planes = 0;
        for (int i = 0; i < 6; i++)
        {
            float length = movement.Length();
            if (length < 1e-5f) break;
            var direction = movement / length;
            if (!Sweep(feet, direction, length + Skin * 5, out var hit)) return feet + movement;
            float travel = Math.Min(length, Travel(hit, direction));
            feet += direction * travel;
            if (travel >= length) break;
            var rest = direction * (length - travel);
            var normal = hit.Normal;
            if (mayStep && normal.Y < MinGroundNormalY)
            {
                if (TryStep(feet, rest with { Y = 0 }, normal, out var stepped)) return stepped;
                // Walls and steep slopes must not lift the capsule off the ground, which may slope itself.
                var level = normal - GroundNormal * Vector3.Dot(normal, GroundNormal);
                if (normal.Y > 0 && level.LengthSquared() > 1e-6f) normal = Vector3.Normalize(level);
            }
            movement = rest - normal * Vector3.Dot(rest, normal);
            if (planes == 0) (first, planes) = (normal, 1);
            else if (Vector3.Dot(movement, first) < -1e-6f)
            {
                var crease = Vector3.Cross(first, normal);
                if (planes == 2 && Vector3.Dot(normal, second) < .99f || crease.LengthSquared() < 1e-6f) break;
                crease = Vector3.Normalize(crease);
                movement = crease * Vector3.Dot(rest, crease);
                (second, planes) = (normal, 2);
            }
            else first = normal;
            if (Vector3.Dot(movement, start) <= 0) break;
        }
        return feet;
    }

    /// <summary>
    /// Moves up, forward and down again. Succeeds if that leads over the obstacle with this normal, to ground no higher than a step.
    /// </summary>
    bool TryStep(Vector3 feet, Vector3 movement, Vector3 obstacle, out Vector3 result)
    {
        result = feet;
        float length = movement.Length();
        if (length < 1e-5f) return false;
        float up = StepHeight + Skin;
        if (Sweep(feet, Vector3.UnitY, up + Skin, out var hit)) up = Math.Max(0, hit.Distance - Skin);
        if (up < .04f) return false;
        var above = feet + Vector3.UnitY * up;
        var high = Slide(above, movement, mayStep: false);        // there can be a wall beside the step
        if (Vector3.Dot(high - above, obstacle) > Vector3.Dot(movement, obstacle) * .1f) return false; // only along the obstacle
        if (!Sweep(high, -Vector3.UnitY, up + Skin, out hit) || !IsWalkable(hit, out _)) return false;
        if (hit.Point.Y > feet.Y + StepHeight + Skin) return false; // otherwise the round bottom would climb edges above step height
        var landed = high - Vector3.UnitY * Math.Max(0, hit.Distance - Skin);
        if (landed.Y < feet.Y - .002f) return false;
        result = landed;
        return true;
    }
}
