using System.Numerics;
using Engine;
using Game.Core;

namespace Game.Match.Cameras;

/// <summary>
/// Holds a camera away from a point, but never through a wall. A wall brings it near at once; then it goes back gently, so that a
/// pillar that one passes does not throw the view about.
/// </summary>
sealed class CameraArm
{
    const float FromWall = .4f, Flattest = .25f, GoesBack = 5;

    /// <summary>How much of its length it has.</summary>
    float share = 1;

    /// <summary>The view jumps anyway: somebody else is watched, or from elsewhere.</summary>
    public void Reset() => share = 1;

    public Pose Hold(Vector3 about, Quaternion view, Vector3 offset, SceneObject watched)
    {
        var way = Vector3.Transform(offset, view);
        float length = way.Length(), free = 1;
        way /= length;
        if (World.Current.Physics.Ray(about, way, length + FromWall / Flattest, GameLayers.Solid, out var wall, watched))
        {
            // So far from the wall itself: who comes to it at a flat angle has to stop earlier.
            float back = FromWall / Math.Max(Flattest, -Vector3.Dot(way, wall.Normal));
            free = Math.Clamp(wall.Distance - back, Math.Min(FromWall, length), length) / length;
        }
        share = free < share ? free : share + (free - share) * (1 - MathF.Exp(-GoesBack * World.Current.RealFrameTime));
        return new(about + way * (length * share), view);
    }
}
