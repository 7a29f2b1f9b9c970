using System.Numerics;

namespace Engine.Drawing;

/// <summary>Something that cameras see. Its object's layer decides which of them.</summary>
public abstract class View : Component
{
    protected internal override void OnEnabled() => World.Drawing.Add(this);
    protected internal override void OnDisabled() => World.Drawing.Take(this);

    public bool CastsShadow { get; set; } = true;

    /// <summary>Whether a camera has it in its picture; kept up to date by the drawing room, also without a window.</summary>
    public bool Visible { get; internal set; } = true;
}

/// <summary>Shows a mesh at its object's pose. Equal meshes are drawn together.</summary>
public sealed class MeshView(Mesh? mesh = null) : View
{
    public Mesh? Mesh { get; set; } = mesh;

    /// <summary>Linear colour that multiplies the mesh's own.</summary>
    public Vector3 Tint { get; set; } = Vector3.One;

    /// <summary>Never moves: the renderer merges it with its like, and it gives the ground its large shadows.</summary>
    public bool Static { get; init; }
}

/// <summary>Shows a skinned mesh in the pose that an animator has worked out.</summary>
public sealed class SkinView(Mesh mesh, int bones) : View
{
    public Mesh Mesh { get; set; } = mesh;

    /// <summary>From the mesh's space into the world's, one for each bone.</summary>
    public Matrix4x4[] Bones { get; } = new Matrix4x4[bones];

    /// <summary>Linear colour of the parts that show team or outfit.</summary>
    public Vector3 Tint { get; set; } = Vector3.One;

    /// <summary>0 to 1: the flash of one who is hit.</summary>
    public float Flash { get; set; }
}
