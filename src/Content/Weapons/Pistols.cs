using System.Numerics;
using Engine;
using Engine.Animation;
using Engine.Drawing;
using Game.Weapons.Guns;

namespace Content.Weapons;

/// <summary>One-handed guns.</summary>
static class Pistols
{
    static readonly Vector3 clipMiddle = new(0, -.36f, -.16f);
    static readonly uint empty = Colour.Hex(0x14161c);

    public static GunLook Pistol(GunColours colours, float length = .46f, bool long_ = false, float bulk = 1)
    {
        var m = new MeshBuilder();
        Frame(m, colours, length, bulk);
        if (long_) { m.Barrel(length - .02f, length + .16f, .045f, .06f, colours.Metal, sides: 8); m.Block(length + .03f, length + .06f,
            .1f, .03f, .06f, colours.Accent); }
        return new(m.Build(), Grips.Pistol(clipMiddle), new Vector3(0, .07f, length + (long_ ? .18f : .05f)))
        {
            SightHeight = .2f, HipPosition = new(.27f, -.34f, 1.02f),
            Parts = [new(Slide(colours, length, bulk), PartMotions.Slide(.14f)), new(Magazine(colours), PartMotions.Magazine(clipMiddle))],
        };
    }

    static void Frame(MeshBuilder m, GunColours colours, float length, float bulk)
    {
        m.Plate(.09f * bulk, colours.Metal, (-.17f, .03f), (-.17f, -.02f), (-.13f, -.06f), (.12f, -.06f), (.16f, -.03f),
            (length - .05f, -.03f), (length - .03f, .03f));
        m.Handle(colours, -.03f);
        m.Barrel(length - .08f, length + .02f, .03f, .075f, colours.Metal);
    }

    static Mesh Slide(GunColours colours, float length, float bulk)
    {
        var m = new MeshBuilder();
        m.Plate(.108f * bulk, colours.Shell, (-.2f, .02f), (-.2f, .12f), (-.17f, .14f), (length - .05f, .14f), (length, .1f),
            (length, .02f));
        m.Plate(.114f * bulk, colours.Accent, (length - .14f, .025f), (length - .18f, .13f), (length - .13f, .13f), (length - .09f, .025f));
        m.Vents(-.15f, 2, .08f, .108f * bulk, colours.Metal, .07f);
        m.Lights(.02f, length - .2f, .06f, .108f * bulk, colours.Light, .018f);
        m.IronSight(-.15f, length - .06f, .135f, colours.Metal, colours.Light);
        return m.Build();
    }

    static Mesh Magazine(GunColours colours)
    {
        var m = new MeshBuilder();
        m.Plate(.07f, colours.Metal, (-.1f, -.2f), (-.17f, -.2f), (-.222f, -.4f), (-.2f, -.43f), (-.08f, -.43f), (-.075f, -.4f));
        return m.Build();
    }

    /// <summary>A pistol that fires bursts: a long magazine and a small stock.</summary>
    public static GunLook MachinePistol(GunColours colours)
    {
        var look = Pistol(colours, .42f, bulk: 1.15f);
        var m = new MeshBuilder();
        m.Copy(look.Body);
        m.Plate(.05f, colours.Metal, (.2f, -.03f), (.3f, -.03f), (.27f, -.24f), (.2f, -.24f));
        m.Block(-.3f, -.16f, .05f, .05f, .04f, colours.Metal);
        m.Block(-.33f, -.29f, .07f, .18f, 0, colours.Grip);
        var long_ = new MeshBuilder();
        long_.Plate(.072f, colours.Metal, (-.1f, -.2f), (-.17f, -.2f), (-.27f, -.56f), (-.15f, -.59f));
        return look with { Body = m.Build(), Parts = [look.Parts[0], new(long_.Build(), PartMotions.Magazine(clipMiddle))] };
    }

    /// <summary>Dual pistols. The left one is a part of the right one and follows the left hand.</summary>
    public static GunLook Pair(GunColours colours, float length)
    {
        const float apart = .62f, bulk = 1.05f, back = .14f;
        var frame = new MeshBuilder();
        Frame(frame, colours, length, bulk);
        Mesh mesh = frame.Build(), slide = Slide(colours, length, bulk), magazine = Magazine(colours);
        var hand = new Pose(new(0, -.17f, -.1f), ItemGrip.OnHandle);
        return new(mesh, Grips.Pair(apart), new(0, .07f, length + .05f), new(-apart, .07f, length + .05f))
        {
            SightHeight = .3f, SightOffset = -apart / 2, HipPosition = new(.31f, -.36f, 1.02f),
            Parts = [new(slide, PartMotions.Slide(back)), new(magazine, PartMotions.Dropped), new(mesh, PartMotions.InLeft(hand)),
                new(slide, PartMotions.InLeft(hand, PartMotions.Slide(back, muzzle: 1))),
                new(magazine, PartMotions.InLeft(hand, PartMotions.Dropped))],
        };
    }

    public static GunLook Revolver(GunColours colours, float length, int chambers)
    {
        const float axis = .045f;
        var m = new MeshBuilder();
        m.Plate(.07f, colours.Metal, (-.16f, .1f), (-.18f, -.03f), (-.1f, -.06f), (.2f, -.05f), (.22f, .12f), (.2f, .15f), (-.12f, .15f));
        m.Plate(.06f, colours.Shell, (.18f, .15f), (.18f, -.02f), (length - .1f, .02f), (length, .04f), (length, .14f),
            (length - .03f, .16f));
        m.Barrel(length - .06f, length + .03f, .042f, .095f, colours.Shell, sides: 8);
        m.Plate(.03f, colours.Metal, (-.16f, .1f), (-.22f, .17f), (-.2f, .19f), (-.13f, .14f));
        m.Handle(colours, -.03f);
        m.IronSight(-.1f, length - .05f, .145f, colours.Metal, colours.Light);
        m.Lights(.26f, length - .08f, .075f, .06f, colours.Accent, .03f);
        Mesh[] cylinders = [.. Enumerable.Range(0, chambers + 1).Select(rounds => Cylinder(colours, axis, chambers, rounds))];
        return new(m.Build(), Grips.Revolver(), new Vector3(0, .095f, length + .05f))
        {
            SightHeight = .2f, HipPosition = new(.27f, -.34f, 1.02f),
            Parts = [new(cylinders[^1], PartMotions.Cylinder(axis, chambers)) { Loaded = cylinders },
                new(GunParts.Cartridge(.02f, .09f, Palette.Amber), PartMotions.LoadedByHand(.3f, .96f))],
        };
    }
    static Mesh Cylinder(GunColours colours, float axis, int chambers, int rounds)
    {
        var m = new MeshBuilder();
        m.Barrel(.0f, .17f, .078f, axis, colours.Shell, sides: 12);
        for (int i = 0; i < chambers; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * MathF.Tau / chambers);
            m.Barrel(i < rounds ? -.01f : -.003f, .05f, .022f, axis + cosine * .05f, i < rounds ? Palette.Amber : empty, sine * .05f, 8);
            m.Block(.04f, .15f, .022f, .022f, axis + cosine * .074f, colours.Metal, x: sine * .074f);
        }
        return m.Build();
    }
}
