using System.Numerics;

namespace Engine.Navigation;

/// <summary>Cover queries.</summary>
public sealed partial class Navigator
{
    /// <summary>
    /// Finds the nearest unoccupied position within reach where scenery on the mask hides a crouching character from a danger.
    /// </summary>
    public bool FindCover(Vector3 from, Vector3 danger, float reach, uint mask, out Cover cover)
    {
        cover = default;
        float least = reach * reach;
        foreach (ref readonly var one in grid.Covers.AsSpan())
        {
            float away = Vector3.DistanceSquared(one.Position, from);
            var towards = (danger - one.Position) with { Y = 0 };
            if (away >= least || Vector3.Dot(towards, one.Against) < .7f * towards.Length() || towards.LengthSquared() < 9) continue;
            if (IsOccupied(one.Position, from) || !IsHidden(one.Position, danger, mask)) continue;
            (cover, least) = (one, away);
        }
        return cover.Against != default;
    }

    static bool IsHidden(Vector3 feet, Vector3 danger, uint mask)
    {
        Vector3 eye = danger + new Vector3(0, 3, 0), way = feet + new Vector3(0, 1.4f, 0) - eye;
        float length = way.Length();
        return World.Current.Physics.Query.RayCast(Physics.QueryPurpose.Navigation, eye, way / length, length - 1, mask, null, out _);
    }

    static bool IsOccupied(Vector3 place, Vector3 asker)
    {
        foreach (var mover in World.Current.Physics.Characters)
        {
            var feet = mover.Object.Position;
            if (Vector3.DistanceSquared(feet, place) < 4 && Vector3.DistanceSquared(feet, asker) > 1) return true;
        }
        return false;
    }
}
