using System.Numerics;
using Engine.Drawing;

namespace Content.Arenas.Pieces;

/// <summary>Lamps. They light their surroundings if the arena is dark enough.</summary>
static class Lamps
{
    public static void LampPost(this ArenaBuilder a, Vector3 foot)
    {
        var m = a.Mesh;
        m.Of(Surface.Plaster, .4f).Thin()
            .Lathe(foot, [(.4f, 0), (.4f, .24f), (.18f, .4f), (.1f, .6f), (.1f, 5.4f), (.2f, 5.48f), (.28f, 5.64f)], 8, Palette.Navy);
        m.Of(Surface.Plaster, .1f, a.LampGlow).Thin()
            .Lathe(foot + new Vector3(0, 5.64f, 0), [(.26f, 0), (.34f, .32f), (.26f, .68f)], 8, Palette.LampLight);
        m.Of(Surface.Plaster, .4f).Thin()
            .Lathe(foot + new Vector3(0, 6.32f, 0), [(0, 0), (.48f, 0), (.2f, .24f), (0, .4f)], 8, Palette.Navy, faceted: true);
        a.Lamp(foot + new Vector3(0, 6, 0), 19, new(26, 15, 6.4f));
        a.Solid(foot + new Vector3(0, 3, 0), new(.5f, 6, .5f));
    }

    /// <summary>A wall lantern on a wall that faces z.</summary>
    public static void WallLamp(this ArenaBuilder a, Vector3 position)
    {
        var m = a.Mesh.Of(Surface.Plaster, .4f);
        m.Box(position + new Vector3(0, .5f, .3f), new(.1f, .1f, .8f), Palette.Navy, 0);
        m.Box(position + new Vector3(0, .36f, .6f), new(.5f, .1f, .5f), Palette.Navy, .03f, taper: .6f);
        m.Of(Surface.Plaster, .1f, a.LampGlow).Box(position + new Vector3(0, .04f, .6f), new(.32f, .54f, .32f), Palette.LampLight, .05f);
        a.Lamp(position + new Vector3(0, -.2f, 1.4f), 13, new(13, 7.6f, 3.2f));
    }

    /// <summary>A street lamp whose arm points towards z.</summary>
    public static void StreetLamp(this ArenaBuilder a, Vector3 foot, float yaw)
    {
        using var _ = a.At(foot, yaw);
        var m = a.Mesh.Of(Surface.Metal, .4f).Thin();
        m.Lathe(default, [(.34f, 0), (.34f, .5f), (.16f, .7f), (.11f, 7.4f)], 8, Palette.Navy);
        m.Box(new(0, 7.5f, .9f), new(.16f, .16f, 2), Palette.Navy, .04f, pitch: -7);
        m.Box(new(0, 7.6f, 2), new(.5f, .2f, 1.1f), Palette.Navy, .06f);
        m.Of(Surface.Plaster, .2f, a.LampGlow).Thin().Box(new(0, 7.46f, 2), new(.36f, .1f, .9f), Palette.LampLight, .02f);
        a.Lamp(new(0, 6.8f, 2.2f), 21, new(34, 21, 10));
        a.Solid(new(0, 3.7f, 0), new(.5f, 7.4f, .5f));
    }
}
