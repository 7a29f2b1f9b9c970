using System.Numerics;

namespace Engine.Drawing
{
    /// <summary>
    /// Somebody wants a part of the window as a file, as it is next drawn. Afterwards he hears what went wrong, or an empty text.
    /// </summary>
    public readonly record struct WantedPicture(string File, Interface.Area Part, Action<string> Done);

    /// <summary>What there is to see in a world. A renderer reads it after each frame; without one nobody misses it.</summary>
    public sealed class DrawingRoom
    {
        public List<View> Views { get; } = [];

        /// <summary>The cameras that are on, in the order in which they are drawn.</summary>
        public List<Camera> Cameras { get; } = [];

        public List<BeamView> Beams { get; } = [];

        public Atmosphere Air { get; set; } = new();

        /// <summary>Particles, tracers, flashes, marks.</summary>
        public Effects Effects { get; } = new();

        /// <summary>In pixels; whoever draws keeps it up to date.</summary>
        public Vector2 WindowSize { get; set; } = new(1280, 720);

        /// <summary>Off while a scene is still being built: then only the interface is drawn.</summary>
        public bool ShowsScene { get; set { (field, IsSceneReady) = (value, value && field && IsSceneReady); } } = true;

        /// <summary>The renderer has prepared a scene that was switched on later, one step a frame, and draws it from now on.</summary>
        public bool IsSceneReady { get; set; } = true;

        readonly Queue<WantedPicture> wanted = [];

        public void Save(in WantedPicture picture) => wanted.Enqueue(picture);

        /// <summary>For whoever draws the window.</summary>
        public bool TryTake(out WantedPicture picture) => wanted.TryDequeue(out picture);

        /// <summary>Goes up whenever something that never moves comes or goes: what was worked out from it is then old.</summary>
        public int StaticViews { get; private set; }

        internal void Add(View view)
        {
            Views.Add(view);
            Count(view);
        }

        internal void Take(View view)
        {
            Views.Remove(view);
            Count(view);
        }

        void Count(View view) { if (view is MeshView { Static: true }) StaticViews++; }

        internal void Add(Camera camera)
        {
            int at = Cameras.FindIndex(c => c.Order > camera.Order);
            Cameras.Insert(at < 0 ? Cameras.Count : at, camera);
        }

        internal void Take(Camera camera) => Cameras.Remove(camera);
    }
}

namespace Engine
{
    public sealed partial class World
    {
        public Drawing.DrawingRoom Drawing { get; } = new();

        partial void StepEffects() => Drawing.Effects.Step(FrameTime);
    }
}
