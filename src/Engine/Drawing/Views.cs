using System.Numerics;

namespace Engine.Drawing;

/// <summary>Something that cameras see. Its object's layer decides which of them.</summary>
public abstract class View : Component
{
    protected internal override void OnEnabled() => World.Drawing.Add(this);
    protected internal override void OnDisabled() => World.Drawing.Take(this);

    public bool CastsShadow { get; set; } = true;

    public abstract Mesh? Shape { get; }

    /// <summary>A ball that holds all of it.</summary>
    public abstract (Vector3 Centre, float Radius) Bounds { get; }

    /// <summary>Whether it is within the picture of a camera that fills the window; what stands in front of it does not count.</summary>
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

/// <summary>Shows a mesh at its object's pose. Equal meshes are drawn together.</summary>
public sealed class MeshView(Mesh? mesh = null) : View
{
    public Mesh? Mesh { get; set; } = mesh;

    /// <summary>Linear colour that multiplies the mesh's own.</summary>
    public Vector3 Tint { get; set; } = Vector3.One;

    /// <summary>With a dark line about it, like fighters: for small things that one must not miss.</summary>
    public bool Outlined { get; set; }

    /// <summary>Never moves: it gives the ground its large shadows.</summary>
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

/// <summary>Shows a skinned mesh in the pose that an animator has worked out.</summary>
public sealed class SkinView(Mesh mesh, int bones) : View
{
    const float Reach = 5;                                        // from the hips to the end of any limb, and a step more

    public Mesh Mesh { get; set; } = mesh;

    /// <summary>From the mesh's space into the world's, one for each bone.</summary>
    public Matrix4x4[] Bones { get; } = new Matrix4x4[bones];

    /// <summary>Linear colour of the parts that show team or outfit.</summary>
    public Vector3 Tint { get; set; } = Vector3.One;

    /// <summary>0 to 1: the flash of one who is hit.</summary>
    public float Flash { get; set; }

    public override Mesh? Shape => Mesh;

    /// <summary>Where it lies may be far from its object; before its first pose only that is known.</summary>
    public override (Vector3 Centre, float Radius) Bounds => (Bones[0].M44 == 0 ? Object.Position : Bones[0].Translation, Reach);
}

/// <summary>A straight line of light between two points of the world: a laser, a sight.</summary>
public sealed class BeamView : Component
{
    public Vector3 From { get; set; }
    public Vector3 To { get; set; }
    public float Width { get; set; } = .04f;

    /// <summary>Linear; brighter than 1 glows.</summary>
    public Vector3 Colour { get; set; } = new(4, .2f, .1f);

    protected internal override void OnEnabled() => World.Drawing.Beams.Add(this);
    protected internal override void OnDisabled() => World.Drawing.Beams.Remove(this);
}
