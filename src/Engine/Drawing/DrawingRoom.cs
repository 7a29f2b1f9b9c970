using System.Numerics;

namespace Engine.Drawing
{
    /// <summary>What there is to see in a world. A renderer reads it after each frame; without one nobody misses it.</summary>
    public sealed class DrawingRoom
    {
        public List<View> Views { get; } = [];

        /// <summary>The cameras that are on, in the order in which they are drawn.</summary>
        public List<Camera> Cameras { get; } = [];

        public Atmosphere Air { get; set; } = new();

        /// <summary>Particles, tracers, flashes, marks.</summary>
        public Effects Effects { get; } = new();

        /// <summary>In pixels; the window keeps it up to date.</summary>
        public Vector2 WindowSize { get; set; } = new(1280, 720);

        internal void Add(View view) => Views.Add(view);
        internal void Take(View view) => Views.Remove(view);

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
    }
}
