using System.Numerics;

namespace Engine.Drawing;

/// <summary>An eye in the scene, at its object's pose. Switched-off ones still answer questions about their picture.</summary>
public sealed class Camera : Component
{
    /// <summary>Height of the view in degrees.</summary>
    public float FieldOfView { get; set; } = 60;
    public float Near { get; set; } = 0.16f;
    public float Far { get; set; } = 320;

    /// <summary>Half the height of what an orthographic camera sees; 0 for a perspective one.</summary>
    public float OrthographicSize { get; set; }

    /// <summary>The layers it sees.</summary>
    public uint Mask { get; set; } = uint.MaxValue;

    /// <summary>Cameras on one target are drawn in this order.</summary>
    public int Order { get; set; }

    /// <summary>Drawn over the picture of the camera before it, with a depth of its own: the weapon in one's hands.</summary>
    public bool Overlay { get; set; }

    /// <summary>Where its picture goes; the window when null.</summary>
    public RenderTarget? Target { get; set; }

    /// <summary>The air it looks through, when that is not the scene's (the menu's stage).</summary>
    public Atmosphere? Air { get; set; }

    /// <summary>
    /// Half the size of a ground about the origin that stays in view: what stands around it and would hide it from an eye
    /// outside is not drawn. Zero when nothing is left out.
    /// </summary>
    public Vector2 OpenGround { get; set; }

    /// <summary>
    /// How far away the one is that it follows. Rails, poles and leaves before him dissolve (<see cref="MeshBuilder.Slight"/>).
    /// </summary>
    public float LooksPast { get; set; }

    /// <summary>No sky: where nothing is drawn, one sees through its picture. For what stands in a panel.</summary>
    public bool Transparent { get; set; }

    public Frustum Frustum => new(ViewMatrix * Projection);

    /// <summary>Width by height of its picture.</summary>
    public float Aspect
    {
        get
        {
            var size = Target is { } t ? new Vector2(t.Width, t.Height) : World.Drawing.WindowSize;
            return size.X / Math.Max(1, size.Y);
        }
    }

    protected internal override void OnEnabled() => World.Drawing.Add(this);
    protected internal override void OnDisabled() => World.Drawing.Take(this);

    public Matrix4x4 ViewMatrix => Matrix4x4.CreateLookToLeftHanded(Object.Position, Object.Forward, Object.Up);

    /// <summary>
    /// Depth from -1 to 1, as OpenGL wants it. With x right, y up and z forward the picture is left-handed: triangles that
    /// follow their normals run clockwise on the screen.
    /// </summary>
    public Matrix4x4 Projection
    {
        get
        {
            float depth = Far - Near;
            Matrix4x4 m;
            if (OrthographicSize > 0)
            {
                m = Matrix4x4.CreateOrthographicLeftHanded(OrthographicSize * 2 * Aspect, OrthographicSize * 2, Near, Far);
                m.M33 = 2 / depth;
                m.M43 = -(Far + Near) / depth;
            }
            else
            {
                m = Matrix4x4.CreatePerspectiveFieldOfViewLeftHanded(FieldOfView * Turn.Degrees, Aspect, Near, Far);
                m.M33 = (Far + Near) / depth;
                m.M43 = -2 * Far * Near / depth;
            }
            return m;
        }
    }

    /// <summary>Where a point appears: 0 to 1 from the left and from the bottom, and how far ahead it is (negative behind).</summary>
    public Vector3 ToViewport(Vector3 point)
    {
        var q = Vector4.Transform(new Vector4(point, 1), ViewMatrix * Projection);
        float ahead = Vector3.Dot(point - Object.Position, Object.Forward);
        float w = MathF.Abs(q.W) < 1e-6f ? 1e-6f : q.W;
        return new(q.X / w * .5f + .5f, q.Y / w * .5f + .5f, ahead);
    }

    /// <summary>The ray through a point of its picture, given as for <see cref="ToViewport"/>.</summary>
    public (Vector3 From, Vector3 Direction) Ray(Vector2 viewport)
    {
        var at = viewport * 2 - Vector2.One;
        if (OrthographicSize > 0)
            return (Object.Position + Object.Right * (at.X * OrthographicSize * Aspect) + Object.Up * (at.Y * OrthographicSize),
                Object.Forward);
        float height = MathF.Tan(FieldOfView * Turn.Degrees / 2);
        return (Object.Position, Vector3.Normalize(Object.Forward + Object.Right * (at.X * height * Aspect) + Object.Up * (at.Y * height)));
    }
}

/// <summary>A picture that a camera fills and the interface shows: the minimap, the fighter in the menu.</summary>
public sealed class RenderTarget(int width, int height)
{
    public int Width { get; } = width;
    public int Height { get; } = height;

    /// <summary>What the renderer keeps for it on the graphics card.</summary>
    public object? Uploaded;
}
