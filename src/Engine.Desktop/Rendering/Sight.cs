using System.Numerics;
using Engine.Drawing;

namespace Engine.Desktop.Rendering;

/// <summary>How one eye looks at the scene: what it may see, and how large things appear to it.</summary>
public readonly struct Sight
{
    readonly Frustum frustum;
    readonly Vector3 eye;
    readonly float pixels;                                        // of one unit: at a distance of 1, or anywhere when flat
    readonly bool flat;

    /// <param name="camera">The eye.</param>
    /// <param name="height">Of its picture, in pixels.</param>
    /// <param name="coarseness">How many pixels a detail may have and still be left out.</param>
    public Sight(Camera camera, int height, float coarseness)
    {
        frustum = camera.Frustum;
        eye = camera.Object.Position;
        Mask = camera.Mask;
        flat = camera.OrthographicSize > 0;
        pixels = height / (2 * (flat ? camera.OrthographicSize : MathF.Tan(camera.FieldOfView * Turn.Degrees / 2))) / coarseness;
    }

    /// <summary>The layers it sees.</summary>
    public uint Mask { get; }

    /// <summary>
    /// The version of the view's mesh to draw; null when it is out of sight. What has a small <paramref name="order"/> is near
    /// or small, and hides more when it is drawn first: the ground is everywhere, yet mostly behind something.
    /// </summary>
    public Mesh? Choose(View view, out float order)
    {
        order = 0;
        if (view.Shape is not { } mesh) return null;
        float distance;
        if (view is MeshView { Static: true } && view.Object.Matrix.IsIdentity)
        {
            if (!frustum.Sees(mesh.Min, mesh.Max)) return null;
            distance = Vector3.Distance(eye, Vector3.Clamp(eye, mesh.Min, mesh.Max));
            order = distance + Vector3.Distance(mesh.Min, mesh.Max) / 2;
        }
        else
        {
            var (centre, radius) = view.Bounds;
            if (!frustum.Sees(centre, radius)) return null;
            distance = Math.Max(0, Vector3.Distance(eye, centre) - radius);
            order = distance + radius;
        }
        return mesh.Far is { } far && mesh.Detail * pixels < (flat ? 1 : distance) ? far : mesh;
    }
}
