using System.Numerics;

namespace Engine.Navigation;

/// <summary>Cover queries.</summary>
public sealed partial class Navigator
{
    /// <summary>
    /// Finds the nearest unoccupied position within reach where scenery on the mask hides a crouching character from a danger.
    /// </summary>
    public bool FindCover(Vector3 from, Vector3 danger, float range, uint mask, out Cover cover)
    {
        cover = default;
        float closest = range * range;
        foreach (ref readonly var candidate in grid.Covers.AsSpan())
        {
            float distance = Vector3.DistanceSquared(candidate.Position, from);
            var towards = (danger - candidate.Position) with { Y = 0 };
            if (distance >= closest || Vector3.Dot(towards, candidate.Against) < .7f * towards.Length() || towards.LengthSquared() < 9)
                continue;
            if (IsOccupied(candidate.Position, from) || !IsHidden(candidate.Position, danger, mask)) continue;
            (cover, closest) = (candidate, distance);
        }
        return cover.Against != default;
    }

    static bool IsHidden(Vector3 feet, Vector3 danger, uint mask)
    {
        Vector3 eye = danger + new Vector3(0, 3, 0), delta = feet + new Vector3(0, 1.4f, 0) - eye;
        float length = delta.Length();
        return World.Current.Physics.Query.RayCast(Physics.QueryPurpose.Navigation, eye, delta / length, length - 1, mask, null, out _);
    }

    static bool IsOccupied(Vector3 position, Vector3 seeker)
    {
        foreach (var mover in World.Current.Physics.Characters)
        {
            var feet = mover.Object.Position;
            if (Vector3.DistanceSquared(feet, position) < 4 && Vector3.DistanceSquared(feet, seeker) > 1) return true;
        }
        return false;
    }
}
