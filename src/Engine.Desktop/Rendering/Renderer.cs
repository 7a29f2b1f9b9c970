using System.Numerics;
using Engine.Drawing;
using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>Draws over the finished picture: the interface.</summary>
public interface IOverlayPass
{
    void Draw(World world, int width, int height);
}

/// <summary>
/// Draws a world: the shadows once, then for each camera the scene and the finishing of its picture, and the interface over
/// the window at last.
/// </summary>
public sealed class Renderer
{
    readonly GL gl;
    readonly DesktopWindow window;
    readonly World world;
    readonly QualityChooser? chooser;
    readonly Geometry geometry;
    readonly GroundHeights heights;
    readonly LampLight lamps;
    readonly ScreenTriangle screen;
    readonly CameraTargets targets;
    readonly SurfaceTextures details;
    Passes passes;
    int prepared;

    /// <summary>What depends on the quality, and is made anew when that changes.</summary>
    sealed record Passes(FrameUniforms Uniforms, ShadowMap Shadows, ScenePass Scene, FinishPass Finish)
    {
        public void Delete()
        {
            Uniforms.Delete();
            Shadows.Delete();
            Scene.Delete();
            Finish.Delete();
        }
    }

    /// <summary>Without a level the game chooses one by what the machine can do.</summary>
    public Renderer(DesktopWindow window, World world, QualityLevel? level = null)
    {
        (this.window, this.world, gl) = (window, world, window.Gl);
        TellSize();                                               // before the first layout
        if (level is null) chooser = new QualityChooser(window.IsSoftware, window.RefreshRate);
        Quality = Quality.Of(level ?? chooser!.Level);
        details = new SurfaceTextures(gl, window.IsSoftware);
        Cost = new DrawCost();
        geometry = new Geometry(gl);
        heights = new GroundHeights(gl);
        lamps = new LampLight(gl, heights);
        screen = new ScreenTriangle(gl);
        targets = new CameraTargets(gl, window);
        passes = MakePasses();
        gl.FrontFace(FrontFaceDirection.CW);                      // x right, y up, z forward
    }

    public Quality Quality { get; private set; }
    public IOverlayPass? Interface { get; set; }

    /// <summary>Draw calls of the last frame, without those of the interface.</summary>
    public int Draws => geometry.Draws + screen.Draws;

    public int Triangles => geometry.Triangles;

    /// <summary>What the parts of the last frame cost.</summary>
    public DrawCost Cost { get; }

    /// <summary>Milliseconds of this computer's time that the last frame took to send.</summary>
    public double Milliseconds => Cost.Sum;

    Passes MakePasses()
    {
        details.BlendsSizes = !Quality.Quick;
        var uniforms = new FrameUniforms(gl, Quality.Lamps);
        var shadows = new ShadowMap(gl, Quality.ShadowSize);
        return new(uniforms, shadows, new ScenePass(gl, Quality, new(shadows, details, heights, lamps), geometry, uniforms, screen, Cost),
            Quality.Quick ? new QuickFinish(gl, Quality, screen) : new FullFinish(gl, Quality, screen));
    }

    void ChangeQuality(QualityLevel level)
    {
        Quality = Quality.Of(level);
        passes.Delete();
        passes = MakePasses();
    }

    void TellSize() => world.Drawing.WindowSize = new Vector2(window.Width, window.Height);

    public void Draw()
    {
        using var visit = world.Enter();
        TellSize();
        chooser?.Measure(world.RealFrameTime);
        if (chooser is not null && chooser.Level != Quality.Level) ChangeQuality(chooser.Level);
        Cost.Begin();
        geometry.Draws = geometry.Triangles = screen.Draws = 0;
        var drawing = world.Drawing;
        gl.Enable(EnableCap.CullFace);
        bool drawn = drawing.IsSceneReady && DrawScene(drawing);
        if (drawing is { IsSceneReady: false, ShowsScene: true }) PrepareNext(drawing);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        gl.Viewport(0, 0, (uint)window.Width, (uint)window.Height);
        if (!drawn)
        {
            gl.ClearColor(0, 0, 0, 1);
            gl.Clear(ClearBufferMask.ColorBufferBit);
        }
        gl.Disable(EnableCap.DepthTest);
        gl.Disable(EnableCap.CullFace);
        Interface?.Draw(world, window.Width, window.Height);
        targets.Sweep();
        Cost.Done(DrawPart.Interface);
        if (!drawing.IsSceneReady) details.Begin();
    }

    bool DrawScene(DrawingSystem drawing)
    {
        bool any = false;
        for (int i = 0; i < drawing.Cameras.Count; i++)
        {
            if (drawing.Cameras[i].Overlay) continue;
            if (!any) Prepare(drawing);
            any = true;
            DrawCamera(drawing.Cameras[i], i);
        }
        return any;
    }

    /// <summary>
    /// The first picture of a scene takes long, mostly since drivers compile then. Behind a menu that is in use, each frame does a part.
    /// </summary>
    void PrepareNext(DrawingSystem drawing)
    {
        const int shared = 3;
        int camera = prepared++ - shared;
        if (camera == -3) heights.Update(drawing);
        else if (camera == -2) lamps.Update(drawing);
        else if (camera == -1) Prepare(drawing);
        else if (camera >= drawing.Cameras.Count) (drawing.IsSceneReady, prepared) = (true, 0);
        else if (!drawing.Cameras[camera].Overlay) DrawCamera(drawing.Cameras[camera], camera);
    }

    void Prepare(DrawingSystem drawing)
    {
        heights.Update(drawing);
        lamps.Update(drawing);
        passes.Shadows.Draw(drawing, geometry, passes.Uniforms);
        Cost.Done(DrawPart.Shadows);
    }

    void DrawCamera(Camera camera, int index)
    {
        var (scene, output) = targets.Of(camera, Quality, Quality.Scale * (chooser?.Share ?? 1));
        passes.Scene.Draw(world, camera, index, scene);
        scene.Resolve();
        passes.Finish.Draw(scene, output, camera.Transparent);
        Cost.Done(DrawPart.Finish);
    }

    /// <summary>Saves what stands in the window, before it is swapped, as PNG.</summary>
    public void SavePicture(string file) => PictureFile.Save(gl, window.Width, window.Height, new(0, 0, window.Width, window.Height), file);

    /// <summary>Those that the game itself has asked for.</summary>
    public void SaveWanted()
    {
        while (world.Drawing.TryDequeueScreenshot(out var wanted))
        {
            string problem = "";
            try { PictureFile.Save(gl, window.Width, window.Height, wanted.Part, wanted.File); }
            catch (Exception refused) when (refused is IOException or UnauthorizedAccessException) { problem = refused.Message; }
            world.Post(() => wanted.Done(problem));
        }
    }
}
