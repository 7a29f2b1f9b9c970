using System.Numerics;
using Engine;
using Game.Core;

namespace Game.Match.Cameras;

/// <summary>
/// Holds a camera away from a point, but never through a wall: first aside, then back from there, so that with a wall at one's
/// shoulder one still looks past it. A wall brings it near at once; then it goes back gently, so that a pillar that one passes
/// does not throw the view about.
/// </summary>
sealed class CameraArm
{
    const float FromWall = .4f, Flattest = .25f, GoesBack = 5;

    /// <summary>How much of its length each half has.</summary>
    float aside = 1, back = 1;

    /// <summary>The view jumps anyway: somebody else is watched, or from elsewhere.</summary>
    public void Reset() => aside = back = 1;

    public Pose Hold(Vector3 about, Quaternion view, Vector3 offset, SceneObject watched)
    {
        Vector3 beside = Vector3.Transform(offset with { Z = 0 }, view), behind = Vector3.Transform(new(0, 0, offset.Z), view);
        Settle(ref aside, Free(about, beside, watched));
        var shoulder = about + beside * aside;
        // Nor may anything stand between him and the eye.
        Settle(ref back, Math.Min(Free(shoulder, behind, watched), Free(about, shoulder + behind - about, watched)));
        return new(shoulder + behind * back, view);
    }

    static void Settle(ref float share, float free) =>
        share = free < share ? free : share + (free - share) * (1 - MathF.Exp(-GoesBack * World.Current.RealFrameTime));

    /// <summary>The share of a way that is free.</summary>
    static float Free(Vector3 from, Vector3 way, SceneObject watched)
    {
        float length = way.Length();
        if (length < .01f) return 1;
        way /= length;
        if (!World.Current.Physics.Ray(from, way, length + FromWall / Flattest, GameLayers.Solid, out var wall, watched)) return 1;
        // So far from the wall itself: who comes to it at a flat angle has to stop earlier.
        float gap = FromWall / Math.Max(Flattest, -Vector3.Dot(way, wall.Normal));
        return Math.Clamp(wall.Distance - gap, 0, length) / length;
    }
}
