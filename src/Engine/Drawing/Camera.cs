using System.Numerics;

namespace Engine.Drawing;

/// <summary>A camera at its object's pose. Projection methods also work while it is disabled.</summary>
public sealed class Camera : Component
{
    /// <summary>Vertical field of view in degrees.</summary>
    public float FieldOfView { get; set; } = 60;
    public float Near { get; set; } = 0.16f;
    public float Far { get; set; } = 480;

    /// <summary>Half the visible height of an orthographic camera; 0 for a perspective camera.</summary>
    public float OrthographicSize { get; set; }

    /// <summary>Mask of the layers that the camera draws.</summary>
    public uint Mask { get; set; } = uint.MaxValue;

    /// <summary>Drawing order of cameras with the same target.</summary>
    public int Order { get; set; }

    /// <summary>Draws over the previous camera's image with its own depth buffer. For first-person weapons.</summary>
    public bool Overlay { get; set; }

    /// <summary>Render target; the window if null.</summary>
    public RenderTarget? Target { get; set; }

    /// <summary>Overrides the scene's atmosphere, as in the menu.</summary>
    public Atmosphere? Atmosphere { get; set; }

    /// <summary>
    /// Half the size of a ground area around the origin that stays visible: scenery outside it that would block the view from
    /// outside isn't drawn. Zero disables this.
    /// </summary>
    public Vector2 UnobstructedArea { get; set; }

    /// <summary>
    /// Distance to the object that the camera follows. Thin scenery in front of it fades out (<see cref="MeshBuilder.Thin"/>).
    /// 0 disables this.
    /// </summary>
    public float TargetDistance { get; set; }

    /// <summary>Renders without a sky, on a transparent background. For models inside panels.</summary>
    public bool Transparent { get; set; }

    public Frustum Frustum => new(ViewMatrix * Projection);

    /// <summary>Aspect ratio: width divided by height.</summary>
    public float Aspect
    {
        get
        {
            var size = Target is { } t ? new Vector2(t.Width, t.Height) : World.Drawing.WindowSize;
            return size.X / Math.Max(1, size.Y);
        }
    }

    protected internal override void OnEnabled() => World.Drawing.Add(this);
    protected internal override void OnDisabled() => World.Drawing.Remove(this);

    public Matrix4x4 ViewMatrix => Matrix4x4.CreateLookToLeftHanded(Object.Position, Object.Forward, Object.Up);

    /// <summary>
    /// Projection matrix with a depth range of -1 to 1, as in OpenGL. With x right, y up and z forward the image is left-handed:
    /// front faces are clockwise on the screen.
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
                m = Matrix4x4.CreatePerspectiveFieldOfViewLeftHanded(FieldOfView * Rotations.Degree, Aspect, Near, Far);
                m.M33 = (Far + Near) / depth;
                m.M43 = -2 * Far * Near / depth;
            }
            return m;
        }
    }

    /// <summary>
    /// Converts a world point to viewport coordinates: 0 to 1 from the left and bottom, and the distance in front of the camera
    /// (negative behind it).
    /// </summary>
    public Vector3 ToViewport(Vector3 point)
    {
        var q = Vector4.Transform(new Vector4(point, 1), ViewMatrix * Projection);
        float ahead = Vector3.Dot(point - Object.Position, Object.Forward);
        float w = MathF.Abs(q.W) < 1e-6f ? 1e-6f : q.W;
        return new(q.X / w * .5f + .5f, q.Y / w * .5f + .5f, ahead);
    }
}

/// <summary>A texture that a camera renders to and the interface shows, such as the minimap.</summary>
public sealed class RenderTarget(int width, int height)
{
    public int Width { get; set; } = width;
    public int Height { get; set; } = height;

    /// <summary>Whether a camera has rendered to it.</summary>
    public bool IsDrawn => Uploaded is not null;

    /// <summary>GPU resources cached by the renderer.</summary>
    public object? Uploaded;
}
