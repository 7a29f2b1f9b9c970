using System.Numerics;

namespace Engine.Drawing;

/// <summary>Base class of everything that cameras can draw. The layer of its object decides which cameras do.</summary>
public abstract class View : Component
{
    protected internal override void OnEnabled() => World.Drawing.Add(this);
    protected internal override void OnDisabled() => World.Drawing.Remove(this);

    public bool CastsShadow { get; set; } = true;

    public abstract Mesh? Shape { get; }

    /// <summary>Bounding sphere.</summary>
    public abstract (Vector3 Centre, float Radius) Bounds { get; }

    /// <summary>Whether it is within the view of a camera that renders to the window. Ignores occlusion.</summary>
    public bool Visible
    {
        get
        {
            if (!Running) return false;
            var (centre, radius) = Bounds;
            foreach (var camera in World.Drawing.Cameras)
                if (camera.Target is null && (camera.Mask >> Object.Layer & 1) != 0 && camera.Frustum.Sees(centre, radius)) return true;
            return false;
        }
    }
}

/// <summary>Draws a mesh at its object's pose. Instances of the same mesh are batched.</summary>
public sealed class MeshView(Mesh? mesh = null) : View
{
    public Mesh? Mesh { get; set; } = mesh;

    /// <summary>Linear colour that multiplies the mesh's own.</summary>
    public Vector3 Tint { get; set; } = Vector3.One;

    /// <summary>Draws a dark outline, as around players. For small items that must not be overlooked.</summary>
    public bool Outlined { get; set; }

    /// <summary>The view never moves. Only static views are included in the baked ground shadows.</summary>
    public bool Static { get; init; }

    public override Mesh? Shape => Mesh;

    public override (Vector3 Centre, float Radius) Bounds
    {
        get
        {
            if (Mesh is null) return (Object.Position, 0);
            var scale = Object.Scale;
            return (Object.ToWorld((Mesh.Min + Mesh.Max) / 2),
                Vector3.Distance(Mesh.Min, Mesh.Max) / 2 * Math.Max(scale.X, Math.Max(scale.Y, scale.Z)));
        }
    }
}

/// <summary>Draws a skinned mesh in the pose set by an animator.</summary>
public sealed class SkinView(Mesh mesh, int bones) : View
{
    const float Reach = 5;                                        // distance from the hips to the end of any limb, plus a margin

    public Mesh Mesh { get; set; } = mesh;

    /// <summary>Skinning matrices from mesh to world space, one per bone.</summary>
    public Matrix4x4[] Bones { get; } = new Matrix4x4[bones];

    /// <summary>Linear colour of the parts that show team or outfit.</summary>
    public Vector3 Tint { get; set; } = Vector3.One;

    /// <summary>Strength of the hit flash, 0 to 1.</summary>
    public float Flash { get; set; }

    public override Mesh? Shape => Mesh;

    /// <summary>
    /// A ragdoll may lie far from its object, so the bounds follow the hips. Before the first pose, only the object's position is
    /// known.
    /// </summary>
    public override (Vector3 Centre, float Radius) Bounds => (Bones[0].M44 == 0 ? Object.Position : Bones[0].Translation, Reach);
}

/// <summary>A straight beam of light between two world points, such as a laser sight.</summary>
public sealed class BeamView : Component
{
    public Vector3 From { get; set; }
    public Vector3 To { get; set; }
    public float Width { get; set; } = .04f;

    /// <summary>Linear colour; values above 1 glow.</summary>
    public Vector3 Colour { get; set; } = new(4, .2f, .1f);

    protected internal override void OnEnabled() => World.Drawing.Beams.Add(this);
    protected internal override void OnDisabled() => World.Drawing.Beams.Remove(this);
}
