using System.Numerics;
using Engine;
using Engine.Physics;
using Game.Core;

namespace Game.Control.Cameras;

/// <summary>
/// Paths of all cameras around a player, which keep a distance from walls and roofs. Thin posts and trunks don't affect them: they are
/// faded out instead (<see cref="Engine.Drawing.Camera.TargetDistance"/>).
/// </summary>
static class CameraPath
{
    const float WallGap = .6f, MaxPostSize = .8f, ColliderGap = .02f;

    /// <summary>Fraction of a straight path that is free of walls.</summary>
    public static float FreeShare(Vector3 from, Vector3 path, SceneObject ignored)
    {
        float length = path.Length(), travelled = 0;
        if (length < .01f) return 1;
        var direction = path / length;
        while (World.Current.Physics.RayCastObstacles(from + direction * travelled, direction, length + WallGap - travelled,
            GameLayers.Solid, out var hit, ignored))
        {
            travelled += hit.Distance;
            if (hit.Collider is not BoxCollider { Size: { X: < MaxPostSize, Z: < MaxPostSize } })
                return Math.Clamp((travelled - WallGap) / length, 0, 1);
            travelled += ColliderGap;                             // rays ignore the collider they start in
        }
        return 1;
    }
}
