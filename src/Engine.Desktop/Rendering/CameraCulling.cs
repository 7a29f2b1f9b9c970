using System.Numerics;
using Engine.Drawing;

namespace Engine.Desktop.Rendering;

/// <summary>Visibility and level of detail for one camera.</summary>
public readonly struct CameraCulling
{
    readonly Frustum frustum;
    readonly Vector3 eye;
    readonly float fading;                                        // thin parts nearer than this may fade out
    readonly float pixels;                                        // size of one unit: at distance 1, or at any distance if orthographic
    readonly bool flat;

    /// <param name="camera">The camera.</param>
    /// <param name="height">Height of its picture, in pixels.</param>
    /// <param name="coarseness">Maximum size of details that may be left out, in pixels.</param>
    public CameraCulling(Camera camera, int height, float coarseness)
    {
        frustum = camera.Frustum;
        eye = camera.Object.Position;
        Mask = camera.Mask;
        fading = camera.TargetDistance * .75f;
        flat = camera.OrthographicSize > 0;
        pixels = height / (2 * (flat ? camera.OrthographicSize : MathF.Tan(camera.FieldOfView * Rotations.Degree / 2))) / coarseness;
    }

    /// <summary>Layers that the camera draws.</summary>
    public uint Mask { get; }

    /// <summary>
    /// The level of detail to draw; null if the view isn't visible. Near or small views get a low <paramref name="order"/>: drawing them
    /// first hides more. The ground is everywhere, but mostly behind something. Meshes with thin parts in front of the followed object
    /// <paramref name="fades">fade</paramref> there.
    /// </summary>
    public Mesh? ChooseMesh(View view, out float order, out bool fades)
    {
        (order, fades) = (0, false);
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
        fades = mesh.HasThinParts && distance < fading;
        return mesh.LowDetail is { } far && mesh.Detail * pixels < (flat ? 1 : distance) ? far : mesh;
    }
}
