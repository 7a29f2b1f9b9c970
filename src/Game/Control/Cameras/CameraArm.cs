using System.Numerics;
using Engine;
using Engine.Physics;
using Game.Core;

namespace Game.Control.Cameras;

/// <summary>
/// Holds a camera away from a point, but never through a wall: first aside, then back from there, so that with a wall at one's
/// shoulder one still looks past it. A wall brings it near at once; then it goes back gently. Posts and trunks don't bring it
/// near, or each that one passes would throw the view about: one looks past them (<see cref="Engine.Drawing.Camera.TargetDistance"/>).
/// </summary>
sealed class CameraArm
{
    const float WallDistance = .4f, MinWallCosine = .25f, ReturnRate = 5, MaxPostSize = .95f, Inside = .02f;

    /// <summary>How much of its length each half has.</summary>
    float sideShare = 1, backShare = 1;

    /// <summary>The view jumps anyway: somebody else is watched, or from elsewhere.</summary>
    public void Reset() => sideShare = backShare = 1;

    /// <param name="seen">What nothing may hide, on the one who is watched.</param>
    /// <param name="about">What the eye turns about: near it, but not necessarily free.</param>
    public Pose PlaceCamera(Vector3 seen, Vector3 about, Quaternion view, Vector3 offset, SceneObject watched)
    {
        about = seen + (about - seen) * FreeShare(seen, about - seen, watched);
        Vector3 beside = Vector3.Transform(offset with { Z = 0 }, view), behind = Vector3.Transform(new(0, 0, offset.Z), view);
        UpdateShare(ref sideShare, FreeShare(about, beside, watched));
        var shoulder = about + beside * sideShare;
        UpdateShare(ref backShare, Math.Min(FreeShare(shoulder, behind, watched), FreeShare(seen, shoulder + behind - seen, watched)));
        return new(shoulder + behind * backShare, view);
    }

    static void UpdateShare(ref float share, float free) =>
        share = free < share ? free : share + (free - share) * (1 - MathF.Exp(-ReturnRate * World.Current.RealFrameTime));

    /// <summary>The share of a way that is free.</summary>
    static float FreeShare(Vector3 from, Vector3 way, SceneObject watched)
    {
        float length = way.Length();
        if (length < .01f) return 1;
        way /= length;
        float past = 0, reach = length + WallDistance / MinWallCosine;
        while (World.Current.Physics.RayCast(from + way * past, way, reach - past, GameLayers.Solid, out var wall, watched))
        {
            past += wall.Distance;
            if (wall.Collider is BoxCollider { Size: { X: < MaxPostSize, Z: < MaxPostSize } })
            {
                past += Inside;                                    // a ray leaves what it begins in
                continue;
            }
            // So far from the wall itself: who comes to it at a flat angle has to stop earlier.
            float gap = WallDistance / Math.Max(MinWallCosine, -Vector3.Dot(way, wall.Normal));
            return Math.Clamp(past - gap, 0, length) / length;
        }
        return 1;
    }
}
