using Engine;
using Engine.Drawing;

namespace Content.Arenas.Pieces;

/// <summary>Traces of use on streets and yards. They are painted on the ground, so nobody stumbles over them.</summary>
static class GroundMarks
{
    const float Above = .025f;

    /// <summary>The tracks of two wheels that turned around a point, between two angles in degrees.</summary>
    public static void TyreMarks(this ArenaBuilder a, float x, float z, float radius, float from, float to, uint ground)
    {
        a.Mesh.Of(Surface.Plaster, .3f);
        foreach (float wheel in (ReadOnlySpan<float>)[0, 2.6f])
            a.Mesh.Sector(new(x, Above, z), radius + wheel, radius + wheel + .44f, from, to, Colour.Shade(ground, .8f));
    }

    /// <summary>A piece of ground that was opened and closed again.</summary>
    public static void Repair(this ArenaBuilder a, float x, float z, float width, float depth, uint ground)
    {
        using var _ = a.Mesh.Place(new(x, Above, z), Rotations.Euler(-90, 0));
        a.Mesh.Of(Surface.Plaster, .2f).Paint(default, new(width, depth), Colour.Shade(ground, .74f));
        a.Mesh.Paint(new(0, 0, .005f), new(width - .24f, depth - .24f), Colour.Shade(ground, .9f));
    }

    /// <summary>A grating over a drain, along x.</summary>
    public static void Drain(this ArenaBuilder a, float x, float z, float yaw)
    {
        using var _ = a.Mesh.Place(new(x, Above, z), Rotations.Euler(-90, yaw));
        a.Mesh.Of(Surface.Metal, .4f).Paint(default, new(2, .9f), Palette.Slate);
        for (int slot = -3; slot <= 3; slot++) a.Mesh.Paint(new(slot * .26f, 0, .005f), new(.12f, .66f), Palette.Navy);
    }

    /// <summary>A round cover over a shaft.</summary>
    public static void ShaftCover(this ArenaBuilder a, float x, float z)
    {
        a.Mesh.Of(Surface.Metal, .4f).Patch(new(x, Above, z), new(1.05f), Palette.Navy, 1, 0);
        a.Mesh.Patch(new(x, Above + .005f, z), new(.9f), Palette.Slate, 1, 0);
    }
}
