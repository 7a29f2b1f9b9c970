using System.Numerics;
using Engine.Drawing;
using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>Draws the interface on top of the rendered scene.</summary>
public interface IOverlayPass
{
    void Draw(World world, int width, int height);
}

/// <summary>
/// Renders a world: the shadow map once, then the scene and post-processing for each camera, and finally the interface.
/// </summary>
public sealed class Renderer
{
    readonly GL gl;
    readonly DesktopWindow window;
    readonly World world;
    readonly QualityChooser? chooser;
    readonly MeshBatches batches;
    readonly GroundHeights heights;
    readonly LampLight lamps;
    readonly FullScreenTriangle screen;
    readonly CameraTargets targets;
    readonly SurfaceTextures details;
    Passes passes;
    int prepared;

    /// <summary>Render passes that depend on the quality level. Created again when it changes.</summary>
    sealed record Passes(FrameUniforms Uniforms, ShadowMap Shadows, ScenePass Scene, PostProcessing Finish)
    {
        public void Delete()
        {
            Uniforms.Delete();
            Shadows.Delete();
            Scene.Delete();
            Finish.Delete();
        }
    }

    /// <summary>Creates a renderer. Without a quality level, it adapts the level to the machine.</summary>
    public Renderer(DesktopWindow window, World world, QualityLevel? level = null)
    {
        (this.window, this.world, gl) = (window, world, window.Gl);
        UpdateWindowSize();                                       // before the first layout
        if (level is null)
        {
            chooser = new QualityChooser(window.IsSoftware, window.RefreshRate);
            world.SceneLoaded += _ => chooser.BeginScene();
        }
        Quality = Quality.Of(level ?? chooser!.Level);
        details = new SurfaceTextures(gl, window.IsSoftware);
        batches = new MeshBatches(gl);
        heights = new GroundHeights(gl);
        lamps = new LampLight(gl, heights);
        screen = new FullScreenTriangle(gl);
        targets = new CameraTargets(gl, window);
        passes = CreatePasses();
        gl.FrontFace(FrontFaceDirection.CW);                      // x right, y up, z forward
    }

    public Quality Quality { get; private set; }
    public IOverlayPass? Interface { get; set; }

    /// <summary>Draw calls of the last frame, without the interface.</summary>
    public int DrawCalls => batches.DrawCalls + screen.DrawCalls;

    public int Triangles => batches.Triangles;

    public RenderTimings Timings { get; } = new();

    Passes CreatePasses()
    {
        details.TrilinearFilter = !Quality.SimpleShaders;
        var uniforms = new FrameUniforms(gl, Quality.MaxLamps);
        var shadows = new ShadowMap(gl, Quality);
        return new(uniforms, shadows, new ScenePass(gl, Quality, new(shadows, details, heights, lamps), batches, uniforms, screen, Timings),
            Quality.SimpleShaders ? new FastPostProcessing(gl, Quality, screen) : new FullPostProcessing(gl, Quality, screen));
    }

    void AdaptQuality(QualityChooser chooser)
    {
        chooser.Measure(world.RealFrameTime, window.Focused);
        if (chooser.Level == Quality.Level) return;
        Quality = Quality.Of(chooser.Level);
        passes.Delete();
        passes = CreatePasses();
    }

    void UpdateWindowSize() => world.Drawing.WindowSize = new Vector2(window.Width, window.Height);

    public void Draw()
    {
        using var scope = world.Enter();
        UpdateWindowSize();
        if (chooser is not null) AdaptQuality(chooser);
        Timings.Begin();
        batches.DrawCalls = batches.Triangles = screen.DrawCalls = 0;
        var drawing = world.Drawing;
        gl.Enable(EnableCap.CullFace);
        bool drawn = false;
        if (drawing.ShowsScene && !drawing.IsSceneReady) PrepareNext(drawing); else drawn = DrawScene(drawing);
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
        targets.DeleteUnused();
        Timings.EndStage(RenderStage.Interface);
        if (!drawing.IsSceneReady) details.StartGenerating();
    }

    /// <summary>Draws all cameras, or only render targets while the scene is being built. True if the window shows a scene.</summary>
    bool DrawScene(DrawingSystem drawing)
    {
        bool isPrepared = false, drawn = false;
        for (int i = 0; i < drawing.Cameras.Count; i++)
        {
            var camera = drawing.Cameras[i];
            if (camera.Overlay || camera.Target is null && !drawing.ShowsScene) continue;
            if (!isPrepared) Prepare(drawing);
            isPrepared = true;
            DrawCamera(camera, i);
            drawn |= camera.Target is null;
        }
        return drawn;
    }

    /// <summary>
    /// Prepares a new scene behind an open menu, one part per frame. Its first picture takes long, mostly because drivers compile shaders.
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
        if (drawing.ShowsScene) details.Upload();
        heights.Update(drawing);
        lamps.Update(drawing);
        passes.Shadows.Draw(drawing, batches, passes.Uniforms);
        Timings.EndStage(RenderStage.Shadows);
    }

    void DrawCamera(Camera camera, int index)
    {
        var (scene, output) = targets.Of(camera, Quality, Quality.Scale * (chooser?.ResolutionScale ?? 1));
        passes.Scene.Draw(world, camera, index, scene);
        scene.Resolve();
        passes.Finish.Draw(scene, output, camera.Transparent);
        Timings.EndStage(RenderStage.PostProcessing);
    }

    /// <summary>Saves the window as a PNG file. Call it before the buffers are swapped.</summary>
    public void SaveScreenshot(string file) =>
        ScreenshotFile.Save(gl, window.Width, window.Height, new(0, 0, window.Width, window.Height), file);

    /// <summary>Saves the screenshots that the game has requested.</summary>
    public void SaveRequestedScreenshots()
    {
        while (world.Drawing.TryDequeueScreenshot(out var request))
        {
            string problem = "";
            try { ScreenshotFile.Save(gl, window.Width, window.Height, request.Part, request.File); }
            catch (Exception refused) when (refused is IOException or UnauthorizedAccessException) { problem = refused.Message; }
            world.Post(() => request.Done(problem));
        }
    }
}
