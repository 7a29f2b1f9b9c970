using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Weapons.Guns;
using static Content.Segments;

namespace Content.Weapons;

/// <summary>Machine guns, shotguns, launchers and other heavy weapons.</summary>
static class HeavyGuns
{
    public static GunLook Minigun(GunColours colours, int barrels, float length)
    {
        const float axis = .02f;
        var m = new MeshBuilder();
        m.Plate(.24f, colours.Shell, (-.4f, -.06f), (-.42f, .1f), (-.36f, .17f), (.12f, .17f), (.2f, .1f), (.2f, -.08f), (.12f, -.14f),
            (-.3f, -.14f));
        m.Plate(.26f, colours.Accent, (-.1f, .176f), (.02f, .176f), (.06f, -.146f), (-.06f, -.146f));
        m.Barrel(.16f, .28f, .17f, axis, colours.Metal, sides: 12);
        m.Barrel(-.5f, -.38f, .11f, axis, colours.Metal, sides: 8);
        m.Handle(colours, -.12f);
        m.Of(Surface.Planks, .3f).Box(new(-.27f, .02f, .14f), new(.05f, .28f, .05f), colours.Grip, .012f, jitter: 0); // for the left hand
        foreach (float y in (ReadOnlySpan<float>)[-.1f, .14f]) m.Metal(new(-.19f, y, .14f), new(.2f, .045f, .05f), colours.Metal);
        m.Lights(-.34f, -.14f, .07f, .24f, colours.Light);
        var turning = new MeshBuilder();
        for (int i = 0; i < barrels; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * MathF.Tau / barrels);
            turning.Barrel(.24f, length, .034f, axis + cosine * .088f, colours.Metal, sine * .088f, 8);
        }
        turning.Barrel(.5f, .55f, .13f, axis, colours.Accent, sides: 12);
        turning.Barrel(length - .12f, length - .05f, .13f, axis, colours.Shell, sides: 12);
        var (box, middle) = AmmoBox(colours);
        return new(m.Build(), Grips.Minigun(middle), new Vector3(0, axis + .09f, length + .02f))
        {
            HeldSound = "minigun/servo", SightHeight = .42f, HipPosition = new(.38f, -.5f, .98f),
                Parts = [new(box, PartMotions.Magazine(middle)), new(turning.Build(), PartMotions.Spin(axis))],
        };
    }

    static (Mesh, Vector3) AmmoBox(GunColours colours)
    {
        var m = new MeshBuilder();
        m.Block(-.04f, .24f, .2f, .24f, -.28f, colours.Metal, x: -.03f);
        m.Block(-.05f, .25f, .21f, .05f, -.19f, colours.Accent, x: -.03f);
        return (m.Build(), new(-.08f, -.28f, .1f));
    }

    public static GunLook Shotgun(GunColours colours, float length, bool stocked = true)
    {
        const float fore = .46f;
        var m = new MeshBuilder();
        m.Plate(.12f, colours.Shell, (-.24f, -.07f), (-.24f, .08f), (-.18f, .12f), (.3f, .12f), (.36f, .08f), (.36f, -.08f), (.28f, -.1f),
            (-.1f, -.1f));
        m.Plate(.126f, colours.Accent, (.22f, .124f), (.3f, .124f), (.34f, -.1f), (.26f, -.1f));
        m.Barrel(.34f, length, .05f, .055f, colours.Metal);
        m.Barrel(.34f, length - .12f, .04f, -.045f, colours.Metal);
        m.Block(length - .2f, length - .15f, .06f, .17f, .005f, colours.Shell);
        m.Handle(colours, -.07f);
        m.IronSight(-.14f, length - .06f, .115f, colours.Metal, colours.Light);
        m.Plate(.128f, colours.Metal, (.02f, .07f), (.18f, .07f), (.18f, .02f), (.02f, .02f));
        if (stocked)
        {
            m.Plate(.085f, colours.Grip, (-.2f, .09f), (-.2f, -.08f), (-.32f, -.08f), (-.66f, -.2f), (-.7f, -.18f), (-.7f, .05f),
                (-.46f, .09f));
            m.Block(-.74f, -.69f, .08f, .26f, -.07f, colours.Metal);
        }
        for (int i = 0; i < 4; i++)                               // spare rounds on the left side
        {
            using var _ = m.Place(Matrix4x4.CreateTranslation(-.085f, -.06f, -.14f + i * .065f));
            m.Of(Surface.Metal, .4f).Lathe(default, [(0, 0), (.024f, 0), (.024f, .035f)], 8, Palette.Amber);
            m.Lathe(new(0, .035f, 0), [(.023f, 0), (.023f, .075f), (0, .08f)], 8, Palette.Coral);
        }
        var pump = new MeshBuilder();
        pump.Plate(.115f, colours.Grip, (fore - .14f, -.0f), (fore - .16f, -.05f), (fore - .13f, -.1f), (fore + .14f, -.1f),
            (fore + .16f, -.06f), (fore + .14f, 0));
        pump.Vents(fore - .1f, 3, -.05f, .115f, colours.Metal, .07f);
        return new(m.Build(), Grips.Pump(fore), new Vector3(0, .055f, length + .03f))
        {
            SightHeight = .18f, Parts = [new(pump.Build(), PartMotions.Pump(fore)),
                new(GunParts.Cartridge(.026f, .1f, Palette.Coral), PartMotions.LoadedByHand(.3f, .9f))],
        };
    }

    /// <summary>An energy gun with a bright core between two claws.</summary>
    public static GunLook Blaster(GunColours colours, float length)
    {
        var m = new MeshBuilder();
        m.Plate(.17f, colours.Shell, (-.36f, -.04f), (-.4f, .1f), (-.3f, .17f), (.24f, .17f), (.4f, .08f), (.4f, -.06f), (.3f, -.12f),
            (-.2f, -.12f));
        m.Plate(.18f, colours.Accent, (-.28f, .175f), (-.2f, .175f), (-.1f, -.12f), (-.18f, -.12f));
        m.Plate(.09f, colours.Metal, (-.34f, .08f), (-.34f, -.06f), (-.6f, -.16f), (-.68f, -.12f), (-.68f, .1f), (-.6f, .12f));
        m.Handle(colours, -.09f);
        m.Of(Surface.Plaster, .4f, .75f);
        using (m.Place(new(0, .02f, .36f), Rotations.Euler(90, 0)))
            m.Lathe(default, [(0, 0), (.055f, 0), (.055f, length - .5f), (.02f, length - .44f), (0, length - .44f)], 8, colours.Light);
        foreach (int side in Sides)
        {
            using var _ = m.Place(new(0, .02f, 0), Rotations.Euler(0, 0, side > 0 ? 0 : 180));
            m.Plate(.075f, colours.Shell, (.3f, .06f), (.42f, .14f), (length - .2f, .13f), (length + .06f, .05f), (length + .04f, .03f),
                (length - .2f, .075f), (.42f, .065f));
        }
        for (int i = 0; i < 3; i++) m.Barrel(.44f + i * .13f, .48f + i * .13f, .085f, .02f, colours.Metal, sides: 8);
        m.DotSight(-.02f, .18f, colours);
        var end = new Vector3(0, -.28f, .18f);
        var cell = new MeshBuilder();
        cell.Plate(.12f, colours.Metal, (.08f, -.1f), (.28f, -.1f), (.26f, -.3f), (.1f, -.3f));
        cell.Lights(.12f, .24f, -.2f, .12f, colours.Light, .08f);
        const float fore = .56f;
        var pump = new MeshBuilder();
        pump.Plate(.12f, colours.Grip, (fore - .13f, -.08f), (fore - .15f, -.13f), (fore - .12f, -.18f), (fore + .13f, -.18f),
            (fore + .15f, -.13f), (fore + .13f, -.08f));
        pump.Block(fore - .05f, fore + .05f, .06f, .06f, -.06f, colours.Metal);
        return new(m.Build(), Grips.Blaster(fore, end), new Vector3(0, .02f, length + .06f)) { SightHeight = .27f,
            Parts = [new(cell.Build(), PartMotions.Magazine(end)), new(pump.Build(), PartMotions.Pump(fore))] };
    }

    /// <summary>A break-action shotgun with two wide barrels.</summary>
    public static GunLook Thumper(GunColours colours, float length)
    {
        var m = new MeshBuilder();
        m.Plate(.13f, colours.Metal, (-.2f, -.04f), (-.2f, .1f), (.06f, .12f), (.1f, .08f), (.14f, -.08f), (0, -.1f));
        m.Plate(.09f, colours.Grip, (-.16f, .1f), (-.16f, -.09f), (-.32f, -.08f), (-.6f, -.22f), (-.66f, -.2f), (-.66f, .02f),
            (-.42f, .09f));
        m.Handle(colours, -.07f);
        m.Plate(.135f, colours.Accent, (-.14f, .07f), (0, .08f), (.02f, 0), (-.14f, 0));
        foreach (int side in Sides)                               // hammers
            using (m.Place(new Vector3(side * .04f, 0, 0)))
                m.Plate(.02f, colours.Metal, (-.2f, .1f), (-.26f, .17f), (-.23f, .18f), (-.16f, .12f));
        var barrels = new MeshBuilder();
        foreach (int side in Sides) barrels.Barrel(.1f, length, .058f, .065f, colours.Shell, side * .056f, 12);
        barrels.Block(.3f, length - .05f, .03f, .03f, .12f, colours.Metal);
        barrels.Plate(.16f, colours.Grip, (.24f, .04f), (.22f, -.03f), (.28f, -.08f), (.6f, -.06f), (.66f, .03f));
        barrels.Block(length - .08f, length - .04f, .23f, .125f, .065f, colours.Accent);
        barrels.IronSight(.16f, length - .07f, .115f, colours.Metal, colours.Light);
        return new(m.Build(), Grips.Break(.44f), new(-.056f, .065f, length + .03f), new(.056f, .065f, length + .03f))
        {
            SightHeight = .18f, Parts = [new(barrels.Build(), PartMotions.Hinge(new(0, -.04f, .14f), new(34, 0, 0), .16f, .88f)),
                new(GunParts.Cartridge(.03f, .1f, Palette.Coral, 2), PartMotions.LoadedByHand(.42f, .66f))],
        };
    }

    public static GunLook Sniper(GunColours colours, float length, bool solid)
    {
        var m = new MeshBuilder();
        m.Plate(.11f, colours.Shell, (-.3f, -.05f), (-.3f, .07f), (-.24f, .1f), (.44f, .1f), (.52f, .07f), (.86f, .06f), (.9f, .02f),
            (.84f, -.04f), (.4f, -.08f), (-.2f, -.08f));
        m.Plate(.116f, colours.Accent, (.5f, .075f), (.58f, .072f), (.54f, -.075f), (.46f, -.08f));
        if (solid)
            m.Plate(.09f, colours.Shell, (-.26f, .08f), (-.26f, -.07f), (-.42f, -.05f), (-.7f, -.2f), (-.78f, -.18f), (-.78f, .06f),
                (-.66f, .1f), (-.5f, .1f));
        else
        {
            m.Plate(.07f, colours.Metal, (-.26f, .07f), (-.26f, 0), (-.7f, -.0f), (-.7f, .07f));
            m.Plate(.085f, colours.Shell, (-.56f, .11f), (-.6f, -.02f), (-.66f, -.2f), (-.76f, -.2f), (-.76f, .11f));
        }
        m.Block(-.81f, -.76f, .08f, .28f, -.06f, colours.Grip);
        m.Handle(colours, -.05f);
        m.Barrel(.86f, length, .03f, .035f, colours.Metal);
        m.Barrel(length - .04f, length + .12f, .055f, .035f, colours.Metal, sides: 8);
        m.Vents(length, 2, .035f, .105f, colours.Light, .03f);
        m.Scope(-.2f, .46f, .235f, colours, .062f);
        foreach (int side in Sides)                               // bipod, folded
            m.Block(.62f, .98f, .022f, .022f, -.045f, colours.Metal, x: side * .045f);
        var bolt = new MeshBuilder();
        bolt.Barrel(-.16f, .1f, .028f, .06f, colours.Metal, sides: 8);
        bolt.Metal(new(.1f, .04f, -.06f), new(.12f, .024f, .024f), colours.Metal);
        bolt.Metal(new(.17f, .03f, -.06f), new(.05f, .05f, .05f), colours.Grip);
        var (clip, end) = Clips.Make(Clip.Short, colours);
        return new(m.Build(), Grips.Sniper(.44f, end, new(new(.16f, .04f, -.06f), Rotations.Euler(-60, -50))),
            new Vector3(0, .035f, length + .14f))
        {
            SightHeight = .24f, ScopeFieldOfView = 14, Parts = [clip, new(bolt.Build(), PartMotions.Bolt(.06f, .38f, .74f, .2f))],
        };
    }
}
