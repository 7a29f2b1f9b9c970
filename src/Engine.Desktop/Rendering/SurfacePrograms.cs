using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>The same surface shader twice: for plain meshes and for skinned ones.</summary>
sealed class SurfacePrograms
{
    /// <summary>The texture unit of the bones.</summary>
    public const int BoneUnit = 4;

    readonly int firstPlace, stridePlace;

    public SurfacePrograms(GL gl, string fragment, string defines)
    {
        Meshes = new(gl, "mesh.vert", fragment, defines, "shadowMap", "surfaces", "heights", "lamps");
        Skins = new(gl, "skin.vert", fragment, defines, "shadowMap", "surfaces", "heights", "lamps", "bones");
        (firstPlace, stridePlace) = (Skins.Place("first"), Skins.Place("stride"));
    }

    public ShaderProgram Meshes { get; }
    public ShaderProgram Skins { get; }

    /// <summary>Tells the skin program where its bodies begin in the bone texture, and how much each of them takes.</summary>
    public void SetBodies(GL gl, int first, int stride)
    {
        gl.Uniform1(firstPlace, first);
        gl.Uniform1(stridePlace, stride);
    }

    public void Delete()
    {
        Meshes.Delete();
        Skins.Delete();
    }
}
