using Engine;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Objects;

/// <summary>The crates of the menu: a body, and a lid that turns about its back edge.</summary>
static class GiftCrates
{
    static readonly uint dark = Colour.Hex(0x1a2740);

    public static void Register()
    {
        Register("Yellow", 0xe09a2c);
        Register("Green", 0x52a847);
        Register("Blue", 0x3a7ce0);
    }

    static void Register(string name, uint colour)
    {
        Resources.Register($"Thing/GiftCrate/{name}", () => Built(m => Body(m, Colour.Hex(colour))));
        Resources.Register($"Thing/GiftCrate/{name}/lid", () => Built(m => Lid(m, Colour.Hex(colour))));
    }

    static Mesh Built(Action<MeshBuilder> make)
    {
        var m = new MeshBuilder(detail: MeshBuilder.GearDetail);
        make(m);
        return m.Build();
    }

    static void Body(MeshBuilder m, uint colour)
    {
        m.Of(Surface.Metal, .4f).Box(new(0, .65f, 0), new(2.6f, 1.3f, 1.6f), colour, .1f, jitter: 0);
        foreach (int side in Sides) m.Box(new(side * .95f, .66f, 0), new(.24f, 1.34f, 1.68f), dark, .04f, jitter: 0);
        m.Of(Surface.Plaster, .1f, 1).Box(new(0, 1.3f, 0), new(2.3f, .03f, 1.3f), Palette.LampLight, 0, jitter: 0);
    }

    static void Lid(MeshBuilder m, uint colour)
    {
        m.Of(Surface.Metal, .4f).Box(new(0, .22f, -.8f), new(2.66f, .5f, 1.66f), Colour.Shade(colour, 1.15f), .16f, jitter: 0);
        foreach (int side in Sides) m.Box(new(side * .95f, .23f, -.8f), new(.24f, .54f, 1.74f), dark, .06f, jitter: 0);
        m.Of(Surface.Metal, .8f).Box(new(0, .02f, -1.66f), new(.5f, .5f, .12f), Palette.Amber, .05f, jitter: 0);
    }
}
