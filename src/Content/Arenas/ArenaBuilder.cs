using System.Numerics;
using Content.Arenas.Pieces;
using Engine;
using Engine.Drawing;
using Engine.Physics;
using Game.Core;
using Game.Modes;

namespace Content.Arenas;

/// <summary>
/// Builds the meshes of an arena, which stop bullets, together with simple colliders for movement.
/// <see cref="At(Vector3, float)"/> sets the local origin for both.
/// </summary>
sealed class ArenaBuilder(int seed, bool night = false, Masonry? stone = null)
{
    readonly List<(Vector3 Centre, Vector3 Size, Quaternion Rotation, string Surface)> solids = [];
    readonly List<(ConvexHull Hull, string Surface)> hulls = [];
    readonly List<(Pose Place, Action<SceneObject> Furnish)> objects = [];
    Matrix4x4 transform = Matrix4x4.Identity;

    public MeshBuilder Mesh { get; } = new(seed, MeshBuilder.SceneryDetail);
    public Random Random { get; } = new(seed);
    public List<Lamp> Lamps { get; } = [];

    public string StepSound { get; init; } = "step/stone";
    public string AmbientSound { get; init; } = "air/wind";

    public Masonry Stone { get; } = stone ?? Masonry.Plaster;

    /// <summary>Brightness of lamps, signs and windows.</summary>
    public float LampGlow { get; } = night ? .8f : .12f;
    public float SignGlow { get; } = night ? .9f : .3f;
    public float WindowGlow { get; } = night ? .5f : 0;

    public float Chance() => Random.NextSingle();
    public float Between(float min, float max) => min + (max - min) * Random.NextSingle();

    public Transformed At(float x, float z, float yaw = 0, float y = 0) => At(new Vector3(x, y, z), yaw);

    public Transformed At(Vector3 position, float yaw = 0)
    {
        var before = transform;
        transform = Matrix4x4.CreateRotationY(yaw * Rotations.Degree) * Matrix4x4.CreateTranslation(position) * transform;
        return new Transformed(this, before, Mesh.Place(position, yaw));
    }

    public readonly ref struct Transformed(ArenaBuilder builder, Matrix4x4 before, MeshBuilder.Transformed mesh)
    {
        readonly MeshBuilder.Transformed mesh = mesh;

        public void Dispose()
        {
            mesh.Dispose();
            builder.transform = before;
        }
    }

    /// <summary>Adds an invisible box that stops players but not bullets. Its sounds match the surface drawn last.</summary>
    public void Solid(Vector3 centre, Vector3 size, float yaw = 0, float pitch = 0)
    {
        var m = Matrix4x4.CreateFromQuaternion(Rotations.Euler(pitch, yaw)) * transform;
        solids.Add((Vector3.Transform(centre, transform), size, Quaternion.CreateFromRotationMatrix(m), Mesh.Surface.ToString()));
    }

    /// <summary>Adds an invisible convex shape with these corners, which stops players but not bullets.</summary>
    public void Solid(params ReadOnlySpan<Vector3> corners)
    {
        var placed = corners.ToArray();
        for (int i = 0; i < placed.Length; i++) placed[i] = Vector3.Transform(placed[i], transform);
        hulls.Add((new ConvexHull(placed), Mesh.Surface.ToString()));
    }

    /// <summary>
    /// Gives each of the following shapes a collider of its own form, until the result is disposed. For round or protruding pieces, where
    /// players would stand on air beside a box. Leave out trim: players would stumble over it. Their sounds match the surface drawn last.
    /// </summary>
    public DrawnShapes AsDrawn() => new(this, Mesh.ShapeCount);

    public readonly ref struct DrawnShapes(ArenaBuilder builder, int first)
    {
        public void Dispose()
        {
            for (int i = first; i < builder.Mesh.ShapeCount; i++)
                if (builder.Mesh.CornersOf(i) is { Length: > 0 } corners)
                    builder.hulls.Add((new ConvexHull(corners), builder.Mesh.Surface.ToString()));
        }
    }

    /// <summary>Adds a visible box with a collider.</summary>
    public void Block(Vector3 centre, Vector3 size, uint colour, float bevel = .08f, float yaw = 0)
    {
        Mesh.Box(centre, size, colour, bevel, yaw);
        Solid(centre, size, yaw);
    }

    /// <summary>Adds a ramp from the ground up to a height, rising along z. Its length is measured on the ground.</summary>
    public void Ramp(Vector3 foot, float width, float length, float height, uint colour)
    {
        Mesh.Ramp(foot + new Vector3(0, height / 2, length / 2), new(width, height, length), colour);
        Wedge(foot, width, length, height);
    }

    /// <summary>Adds an invisible ramp that fills the space below its slope.</summary>
    public void Wedge(Vector3 foot, float width, float length, float height)
    {
        Vector3 side = new(width / 2, 0, 0), end = foot + new Vector3(0, 0, length), top = end + new Vector3(0, height, 0);
        Solid(foot - side, foot + side, end - side, end + side, top - side, top + side);
    }

    public void Lamp(Vector3 position, float range, Vector3 colour) =>
        Lamps.Add(new Lamp(Vector3.Transform(position, transform), range, colour));

    /// <summary>Adds a separate object, for example a moving one. Its components are created for each world.</summary>
    public void Add(Vector3 position, Action<SceneObject> build) =>
        objects.Add((new(Vector3.Transform(position, transform), Quaternion.CreateFromRotationMatrix(transform)), build));

    /// <summary>
    /// Returns the plan of a symmetrical arena. Team one starts in the western half, and the gate is in the middle of the northern edge.
    /// </summary>
    public ArenaPlan Finish(string name, Vector2 half, Atmosphere air, IEnumerable<Vector3> free, IEnumerable<Vector3> teamOne,
        float gateHeight = 0) => new()
    {
        Name = name,
        HalfSize = half,
        Atmosphere = air,
        StepSound = StepSound,
        AmbientSound = AmbientSound,
        FreeSpawns = [.. free],
        TeamOneSpawns = [.. teamOne],
        TeamTwoSpawns = Spawns.Opposite(teamOne),
        Gate = new Pose(new(0, gateHeight, half.Y - .6f), Quaternion.Identity),
        GateWidth = Gates.Width,
        GateLeaf = Gates.Leaf(),
        Scenery = Scenery(name + " scenery"),
    };

    /// <summary>Creates the scenery for a world. All worlds share the meshes.</summary>
    Func<SceneObject> Scenery(string name)
    {
        var chunks = Mesh.BuildChunks(16, 68);
        DrawnShape solid = new(chunks), soft = new(chunks, soft: true);
        var (boxes, shapes, parts) = (solids, hulls, objects);    // capturing "this" would keep the unfinished meshes in memory
        return () =>
        {
            var scenery = new SceneObject(name);
            scenery.Add("shape").Attach(new DrawnCollider(solid) { Static = true });
            scenery.Add(new SceneObject("soft shape") { Layer = GameLayers.Soft }).Attach(new DrawnCollider(soft) { Static = true });
            foreach (var chunk in chunks) scenery.Add("ground").Attach(new MeshView(chunk) { Static = true });
            foreach (var (centre, size, rotation, surface) in boxes)
                scenery.Add(new SceneObject("solid") { Tag = surface, LocalPosition = centre, LocalRotation = rotation })
                    .Attach(new BoxCollider(size) { Static = true, IgnoresRays = true });
            foreach (var (hull, surface) in shapes)
                scenery.Add(new SceneObject("solid") { Tag = surface, LocalPosition = hull.Centre })
                    .Attach(new HullCollider(hull) { Static = true });
            foreach (var (at, build) in parts)
                build(scenery.Add(new SceneObject("moving") { LocalPosition = at.Position, LocalRotation = at.Rotation }));
            return scenery;
        };
    }
}
