using System.Numerics;

namespace Engine.Drawing
{
    /// <summary>
    /// A request to save part of the next drawn frame as an image file. The callback receives an error message, or an empty text
    /// on success.
    /// </summary>
    public readonly record struct ScreenshotRequest(string File, Interface.Rect Part, Action<string> Done);

    /// <summary>
    /// Everything that can be drawn in a world. A renderer reads it after each frame; worlds without a renderer ignore it.
    /// </summary>
    public sealed class DrawingSystem
    {
        public List<View> Views { get; } = [];

        /// <summary>Enabled cameras in drawing order.</summary>
        public List<Camera> Cameras { get; } = [];

        public List<BeamView> Beams { get; } = [];

        public Atmosphere Atmosphere { get; set; } = new();

        /// <summary>Particles, tracers, flashes and decals.</summary>
        public Effects Effects { get; } = new();

        /// <summary>Tints the edges of the window, below the interface. Its alpha is the opacity in the corners.</summary>
        public uint EdgeTint { get; set; }

        /// <summary>Window size in pixels. The renderer keeps it up to date.</summary>
        public Vector2 WindowSize { get; set; } = new(1280, 720);

        /// <summary>Whether a renderer draws the world. Headless runs turn it off, to skip work that only the picture needs.</summary>
        public bool HasRenderer { get; set; } = true;

        /// <summary>
        /// Whether the window shows the scene. Off while a scene is being built: then only render targets and the interface are drawn.
        /// </summary>
        public bool ShowsScene { get; set { (field, IsSceneReady) = (value, value && field && IsSceneReady); } } = true;

        /// <summary>
        /// Whether the renderer has prepared the scene and draws it. Preparation takes several frames, one step per frame.
        /// </summary>
        public bool IsSceneReady { get; set; } = true;

        readonly Queue<ScreenshotRequest> screenshots = [];

        public void RequestScreenshot(in ScreenshotRequest picture) => screenshots.Enqueue(picture);

        /// <summary>Takes the next screenshot request. For the renderer.</summary>
        public bool TryDequeueScreenshot(out ScreenshotRequest picture) => screenshots.TryDequeue(out picture);

        /// <summary>Increases whenever a static view is added or removed, so that cached data can be invalidated.</summary>
        public int StaticVersion { get; private set; }

        internal void Add(View view)
        {
            Views.Add(view);
            UpdateStaticVersion(view);
        }

        internal void Remove(View view)
        {
            Views.Remove(view);
            UpdateStaticVersion(view);
        }

        void UpdateStaticVersion(View view) { if (view is MeshView { Static: true }) StaticVersion++; }

        internal void Add(Camera camera)
        {
            int at = Cameras.FindIndex(c => c.Order > camera.Order);
            Cameras.Insert(at < 0 ? Cameras.Count : at, camera);
        }

        internal void Remove(Camera camera) => Cameras.Remove(camera);
    }
}

namespace Engine
{
    public sealed partial class World
    {
        public Drawing.DrawingSystem Drawing { get; } = new();

        partial void StepEffects() => Drawing.Effects.Step(FrameTime);
    }
}
