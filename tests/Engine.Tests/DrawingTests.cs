/*
 * Checks what is prepared for drawing, without drawing a frame. Some tests build meshes and
 * compare their chunks, detail levels, triangles or silhouettes. Others put cameras, views and
 * effects into the test's world and read Visible or World.Drawing after a change or some steps.
 * Put and Cube supply the objects for the tests of visibility.
 */
using System.Numerics;
using Engine;
using Engine.Drawing;

namespace Tests;

public sealed class DrawingTests : GameTest
{
    SceneObject Put(Vector3 place, View view, int layer = 0)
    {
        var thing = World.Add(new SceneObject { LocalPosition = place, Layer = layer });
        thing.Attach(view);
        return thing;
    }

    static Mesh Cube()
    {
        var m = new MeshBuilder();
        m.Box(Vector3.Zero, Vector3.One, Colour.White);
        return m.Build();
    }

    /// <summary>
    /// The first shape has a radius of 5 around x = 1 and so reaches from -4 to 6. The second has a
    /// radius of 1 around x = 40. Two chunks with just these bounds show that neither shape was
    /// cut, and the low detail must keep their full height.
    /// </summary>
    [Fact]
    public void Shapes_stay_whole_when_scenery_is_split()
    {
        var m = new MeshBuilder();
        m.Lathe(new(1, 0, 0), [(5, 0), (5, 6), (0, 7)], 20, Colour.White);
        m.Lathe(new(40, 0, 0), [(1, 0), (1, 6)], 20, Colour.White);
        var chunks = m.BuildChunks(side: 16, range: 68);
        Assert.Equal([(-4, 6), (39, 41)], chunks.Select(static c => (MathF.Round(c.Min.X), MathF.Round(c.Max.X))).Order());
        Assert.All(chunks, static c => Assert.Equal(c.Max.Y, c.LowDetail!.Max.Y));
    }

    [Fact]
    public void Views_are_visible_when_a_window_camera_sees_them()
    {
        var eye = World.Add(new SceneObject { LocalPosition = new(0, 0, -10) });
        // Sees all layers but 5. The hidden cube shares its place with the one ahead, so the layer
        // alone makes the difference.
        var camera = eye.Attach(new Camera { Mask = ~(1u << 5) });
        var ahead = new MeshView(Cube());
        var behind = new MeshView(Cube());
        var hidden = new MeshView(Cube());
        var body = new SkinView(Cube(), 2);
        Put(default, ahead);
        Put(new(0, 0, -20), behind);
        Put(default, hidden, 5);
        Put(new(2, 0, 0), body);
        Assert.Equal((true, false, false, true), (ahead.Visible, behind.Visible, hidden.Visible, body.Visible));

        // Now it looks towards negative z, where the cube at -20 is.
        eye.Rotation = Rotations.Yaw(180);
        Assert.Equal((false, true, false, false), (ahead.Visible, behind.Visible, hidden.Visible, body.Visible));

        eye.Rotation = Quaternion.Identity;
        camera.Target = new RenderTarget(64, 64);                  // the minimap sees everything, which doesn't count
        Assert.False(ahead.Visible);
        // Makes it a window camera again, so that the last check depends on the inactive object
        // alone.
        camera.Target = null;
        ahead.Object.Active = false;
        Assert.False(ahead.Visible);
    }

    /// <summary>
    /// Cameras are added in another order than they are drawn in. Switching the view off and on
    /// must put it back before the weapon, not at the end of the list.
    /// </summary>
    [Fact]
    public void Active_cameras_are_drawn_in_order()
    {
        var weapon = World.Add(new SceneObject("weapon")).Attach(new Camera { Order = 1, Overlay = true });
        var view = World.Add(new SceneObject("view")).Attach(new Camera());
        var map = World.Add(new SceneObject("map")).Attach(new Camera { Order = -1 });
        Assert.Equal([map, view, weapon], World.Drawing.Cameras);
        view.Enabled = false;
        view.Enabled = true;
        map.Object.Active = false;
        Assert.Equal([view, weapon], World.Drawing.Cameras);
    }

    /// <summary>
    /// Emits a star in each frame. It lives for .05 seconds, longer than the single step of the
    /// test below.
    /// </summary>
    sealed class Flashes : Component
    {
        protected override void OnFrame() => World.Drawing.Effects.Emit(new(default, default, .05f, 1, 1, default, ParticleShape.Star));
    }

    [Fact]
    public void Effects_are_complete_in_their_first_frame()
    {
        World.Add("gun").Attach(new Flashes());
        World.Step(1 / 30f);
        // A particle emitted during a step must not age in that same step, or it would be .033
        // seconds old here.
        Assert.Equal(0, World.Drawing.Effects.Particles[0].Age);
    }

    [Fact]
    public void Effects_expire_and_their_number_is_limited()
    {
        var effects = World.Drawing.Effects;
        // More than the limit allows. Short and long lives alternate, so half of those that were
        // kept expire within .2 seconds and the rest have a life of 1.
        for (int i = 0; i < 5000; i++)
            effects.Emit(new Particle(default, default, i % 2 == 0 ? .1f : 1, 1, 1, Vector4.One, ParticleShape.Glow));
        int all = effects.Particles.Length;
        Assert.InRange(all, 1000, 4999);
        World.Run(seconds: .2f);
        Assert.Equal(all / 2, effects.Particles.Length);
        foreach (ref readonly var p in effects.Particles) Assert.Equal(1, p.Life);

        var wall = World.Add("wall");
        // The position along x numbers the marks, so the set below tells which of them are left.
        for (int i = 0; i < 1000; i++) effects.AddDecal(wall, new(i, 0, 0), Vector3.UnitY, 1, Vector4.One);
        var marks = new HashSet<float>();
        foreach (ref readonly var m in effects.Decals) marks.Add(m.Position.X);
        Assert.Contains(999, marks);                               // the newest stay
        Assert.DoesNotContain(0, marks);
        World.Run(seconds: 1);
        Assert.Equal(0, effects.Particles.Length);
    }

    /// <summary>
    /// Compares sets of positions, so the order and number of vertices may differ. With equal
    /// corners, a distant rock covers what a near one does.
    /// </summary>
    [Fact]
    public void Rocks_hide_the_same_players_at_every_level_of_detail()
    {
        var m = new MeshBuilder(detail: MeshBuilder.SceneryDetail);
        m.Blob(default, new(1.6f, 1.9f, 1.4f), Colour.White, 8, .2f);
        var rock = m.Build();
        Assert.Equal(Corners(rock), Corners(rock.LowDetail!));

        static HashSet<Vector3> Corners(Mesh mesh) => [.. mesh.Vertices.Select(static v => v.Position)];
    }

    [Fact]
    public void Shapes_have_outward_triangles_at_every_level_of_detail()
    {
        (string Name, Action<MeshBuilder> Build)[] shapes =
        [
            ("box", m => m.Box(default, new(2, 3, 4), Colour.White)),
            ("lathe", m => m.Lathe(default, [(0, -1), (1, -1), (1, 1), (0, 1)], 9, Colour.White)),
            ("blob", m => m.Blob(default, Vector3.One, Colour.White, 3)),
            ("limb", m => m.Limb(default, 0, 0, Colour.White, TintKind.None, 2, new Ring(-1, 1, 1), new Ring(1, 1, 1))),
        ];
        foreach (var (name, build) in shapes)
        {
            var m = new MeshBuilder();
            build(m);
            var mesh = m.Build();
            foreach (var version in new[] { mesh, mesh.LowDetail! })
            {
                Assert.NotEmpty(version.Indices);
                for (int i = 0; i < version.Indices.Length; i += 3)
                {
                    Vector3 a = At(0), b = At(1), c = At(2);
                    // The shapes surround the origin, so a triangle faces outwards when its normal
                    // points the same way as its centre, of which a + b + c is three times. For
                    // (1,0,0), (0,1,0), (0,0,1) both are (1,1,1) and the product is 3.
                    var facing = Vector3.Cross(b - a, c - a);
                    // Triangles without area, as can arise where a radius is 0, have no direction
                    // to check.
                    if (facing.Length() > 1e-5f)
                        Assert.True(Vector3.Dot(facing, a + b + c) > 0, $"A triangle of the {name} looks inwards.");
                    Vector3 At(int k) => version.Vertices[version.Indices[i + k]].Position;
                }
            }
        }
    }

    [Fact]
    public void Silhouettes_are_coarse_but_keep_the_outline_and_the_bones()
    {
        Vertex At(float x, float y, uint bones) => new(new(x, y, 0), Vector3.UnitZ, Colour.White, bones);
        // Corners 3 and 4 lie within .03 of corners 1 and 2 and merge into them. The second
        // triangle becomes 1, 1, 2 and is dropped. Corner 5 shares its place with corner 1 but
        // belongs to other bones, so it stays and becomes number 3. Without the corner at 2.02,
        // the bounds end at 2.
        var body = new Mesh([At(0, 0, 1), At(2, 0, 1), At(0, 2, 1), At(2.02f, 0, 1), At(.03f, 2, 1), At(2, 0, 2)],
            [0, 1, 2, 1, 3, 2, 0, 5, 4], skinned: true);
        var silhouette = body.Silhouette;
        Assert.Equal([0u, 1, 2, 0, 3, 2], silhouette.Indices);       // the sliver is gone; a corner of another bone stays separate
        Assert.Equal([1u, 1, 1, 2], silhouette.Vertices.Select(v => v.Material));
        Assert.Equal((body.Min, new Vector3(2, 2, 0)), (silhouette.Min, silhouette.Max));
    }
}
