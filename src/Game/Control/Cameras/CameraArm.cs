using System.Numerics;
using Engine;
using Engine.Physics;
using Game.Core;

namespace Game.Control.Cameras;

/// <summary>
/// Keeps a camera at an offset from its target, without clipping through walls. Walls pull the camera in immediately; it returns smoothly.
/// Thin posts and trunks don't affect it: they are faded out instead (<see cref="Engine.Drawing.Camera.TargetDistance"/>).
/// </summary>
sealed class CameraArm
{
    const float WallDistance = .4f, MinWallCosine = .25f, ReturnRate = 5, MaxPostSize = .95f, ColliderGap = .02f;

    /// <summary>Current length of the sideways and the backward part, as fractions of the full offset.</summary>
    float sideShare = 1, backShare = 1;

    /// <summary>Returns to full length immediately, when the target or the view changes.</summary>
    public void Reset() => sideShare = backShare = 1;

    /// <summary>Returns the camera's pose.</summary>
    /// <param name="visible">Point on the target that walls must not hide.</param>
    /// <param name="pivot">Point near it that the camera turns around. It may be inside a wall.</param>
    public Pose PlaceCamera(Vector3 visible, Vector3 pivot, Quaternion view, Vector3 offset, SceneObject target)
    {
        pivot = visible + (pivot - visible) * FreeShare(visible, pivot - visible, target);
        Vector3 sideways = Vector3.Transform(offset with { Z = 0 }, view), backwards = Vector3.Transform(new(0, 0, offset.Z), view);
        UpdateShare(ref sideShare, FreeShare(pivot, sideways, target));
        var shoulder = pivot + sideways * sideShare;
        UpdateShare(ref backShare,
            Math.Min(FreeShare(shoulder, backwards, target), FreeShare(visible, shoulder + backwards - visible, target)));
        return new(shoulder + backwards * backShare, view);
    }

    static void UpdateShare(ref float share, float free) =>
        share = free < share ? free : share + (free - share) * (1 - MathF.Exp(-ReturnRate * World.Current.RealFrameTime));

    /// <summary>Fraction of the path that is free of walls.</summary>
    static float FreeShare(Vector3 from, Vector3 path, SceneObject target)
    {
        float length = path.Length();
        if (length < .01f) return 1;
        var direction = path / length;
        float travelled = 0, maxDistance = length + WallDistance / MinWallCosine;
        while (World.Current.Physics.RayCastObstacles(from + direction * travelled, direction, maxDistance - travelled,
            GameLayers.Solid, out var wall, target))
        {
            travelled += wall.Distance;
            if (wall.Collider is BoxCollider { Size: { X: < MaxPostSize, Z: < MaxPostSize } })
            {
                travelled += ColliderGap;                         // rays ignore the collider they start in
                continue;
            }
            // Keeps the distance perpendicular to the wall, so a flat angle needs a longer gap.
            float gap = WallDistance / Math.Max(MinWallCosine, -Vector3.Dot(direction, wall.Normal));
            return Math.Clamp(travelled - gap, 0, length) / length;
        }
        return 1;
    }
}
