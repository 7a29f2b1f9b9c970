using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Weapons.Guns;
using static Content.Segments;

namespace Content.Weapons;

/// <summary>Melee weapons, bows and throwables.</summary>
static class HandWeapons
{
    static readonly uint steel = Colour.Hex(0xc9d2dc), edge = Colour.Hex(0xf2f6fa), dark = Colour.Hex(0x2b313f),
        leather = Colour.Hex(0x6f4a33);

    public static GunLook Knife()
    {
        var m = new MeshBuilder();
        m.Of(Surface.Planks, .3f).Slab(.062f, .018f, dark, (-.15f, -.035f), (-.16f, .035f), (.12f, .04f), (.13f, -.03f), (.04f, -.045f),
            (-.04f, -.03f));
        m.Plate(.09f, Palette.Amber, (.11f, -.08f), (.11f, .075f), (.155f, .075f), (.155f, -.08f));
        m.Plate(.03f, steel, (.15f, -.055f), (.15f, .055f), (.5f, .06f), (.66f, .01f), (.72f, -.055f), (.4f, -.06f));
        m.Plate(.012f, edge, (.15f, -.05f), (.4f, -.05f), (.71f, -.05f), (.66f, -.085f), (.4f, -.09f), (.17f, -.078f));
        return new(m.Build(), Grips.Knife(), new Vector3(0, 0, .6f))
        {
            HipPosition = new(.34f, -.36f, .82f), SecondGrip = Grips.KnifeReversed(),
        };
    }

    public static GunLook Axe()
    {
        var m = new MeshBuilder();
        m.Of(Surface.Planks, .2f).Slab(.06f, .018f, Palette.Wood, (-.3f, -.05f), (-.32f, .02f), (-.1f, .03f), (.5f, .03f), (1.02f, .035f),
            (1.02f, -.03f), (.5f, -.03f), (-.1f, -.03f));
        m.Of(Surface.Planks, .2f).Slab(.072f, .02f, leather, (-.1f, -.036f), (-.1f, .036f), (.3f, .036f), (.3f, -.036f));
        m.Plate(.09f, Palette.Iron, (.8f, -.08f), (.8f, .09f), (1.0f, .09f), (1.0f, -.08f));
        m.Plate(.05f, steel, (.82f, -.06f), (.74f, -.24f), (.66f, -.32f), (.9f, -.38f), (1.14f, -.32f), (1.04f, -.22f), (.98f, -.06f));
        m.Plate(.016f, edge, (.66f, -.31f), (.62f, -.35f), (.9f, -.44f), (1.19f, -.35f), (1.14f, -.31f), (.9f, -.37f));
        m.Plate(.05f, Palette.Coral, (.84f, .08f), (.87f, .2f), (.93f, .2f), (.96f, .08f));
        return new(m.Build(), Grips.Club(.34f, .35f), new Vector3(0, -.2f, .9f)) { HipPosition = new(.42f, -.5f, .86f) };
    }

    public static GunLook Bat(GunColours colours)
    {
        var m = new MeshBuilder();
        using (m.Place(new(0, 0, -.24f), Rotations.Euler(90, 0)))
        {
            m.Of(Surface.Planks, .5f).Lathe(default, [(0, 0), (.05f, .005f), (.05f, .035f), (.034f, .06f), (.034f, .5f)], 10, colours.Grip);
            m.Lathe(new(0, .5f, 0), [(.034f, 0), (.06f, .3f), (.085f, .55f), (.09f, .8f), (.075f, .86f), (0, .88f)], 10, colours.Shell);
            m.Lathe(new(0, 1.06f, 0), [(.089f, 0), (.094f, .01f), (.095f, .09f), (.091f, .1f)], 10, colours.Accent);
            m.Lathe(new(0, 1.2f, 0), [(.091f, 0), (.096f, .01f), (.096f, .03f), (.092f, .04f)], 10, colours.Accent);
        }
        return new(m.Build(), Grips.Club(.17f, .6f), new Vector3(0, 0, 1)) { HipPosition = new(.42f, -.5f, .86f) };
    }

    /// <summary>A pistol, and a riot shield with a window on the left arm.</summary>
    public static GunLook Shield(GunColours colours)
    {
        var pistol = Pistols.Pistol(colours, .44f, bulk: 1.1f);
        var arm = Grips.ShieldArm;
        var m = new MeshBuilder();
        using (m.Place(arm.Position + new Vector3(-.02f, .1f, .16f), Rotations.Euler(0, -90))) ShieldPlate(m, colours);
        m.Block(arm.Position.Z - .12f, arm.Position.Z + .14f, .05f, .05f, arm.Position.Y, colours.Metal, x: arm.Position.X);
        var plate = new GunPart(m.Build(), PartMotions.InLeft(arm))
        {
            ShieldBox = (arm.Position + new Vector3(-.02f, .1f, .18f), new(.84f, 1.44f, .12f)),
        };
        return pistol with
        {
            Grip = Grips.Shield(),
            Parts = [pistol.Parts[0], pistol.Parts[1] with { Motion = PartMotions.Dropped }, plate],
        };
    }

    /// <summary>Its front is on the right, where outlines are seen from.</summary>
    static void ShieldPlate(MeshBuilder m, GunColours colours)
    {
        m.Plate(.06f, colours.Shell, (-.36f, -.62f), (-.42f, -.5f), (-.42f, .2f), (.42f, .2f), (.42f, -.5f), (.36f, -.62f), (0, -.78f));
        m.Plate(.06f, colours.Shell, (-.42f, .46f), (-.3f, .68f), (.3f, .68f), (.42f, .46f));
        foreach (int side in Sides)
        {
            m.Plate(.06f, colours.Shell, (.42f * side, .18f), (.42f * side, .48f), (.33f * side, .48f), (.33f * side, .18f));
            m.Plate(.09f, colours.Metal, (.2f * side, -.5f), (.2f * side, .14f), (.15f * side, .14f), (.15f * side, -.5f));
        }
        m.Of(Surface.Plaster, .4f, .7f);
        foreach (float y in (ReadOnlySpan<float>)[.21f, .455f])
            m.Slab(.075f, .006f, colours.Light, (-.32f, y - .012f), (-.32f, y + .012f), (.32f, y + .012f), (.32f, y - .012f));
        using (m.Place(new Vector3(.03f, 0, 0)))
            m.Plate(.04f, colours.Accent, (-.28f, -.46f), (-.32f, -.36f), (-.32f, .1f), (.32f, .1f), (.32f, -.36f), (.28f, -.46f),
                (0, -.62f));
        using (m.Place(new Vector3(-.04f, 0, 0))) m.Plate(.05f, colours.Grip, (-.24f, -.2f), (-.24f, -.02f), (.24f, -.02f), (.24f, -.2f));
    }

    public static GunLook Bow(GunColours colours)
    {
        const float grip = .56f, drawn = .02f;
        var m = new MeshBuilder();
        m.Of(Surface.Planks, .3f).Slab(.07f, .02f, colours.Grip, (grip - .05f, -.16f), (grip - .05f, .16f), (grip + .04f, .16f),
            (grip + .04f, -.16f));
        foreach (int side in Sides)
        {
            (float, float)[] limb = [(grip - .04f, .14f), (grip + .05f, .14f), (grip + .09f, .34f), (grip + .02f, .6f), (grip - .16f, .82f),
                (grip - .1f, .92f), (grip - .2f, .86f), (grip - .05f, .58f), (grip + .02f, .34f)];
            m.Plate(.06f, colours.Shell, [.. limb.Select(p => (p.Item1, p.Item2 * side))]);
            m.Plate(.075f, colours.Accent, (grip - .04f, .2f * side), (grip + .065f, .2f * side), (grip + .075f, .26f * side),
                (grip - .02f, .26f * side));
        }
        m.Lights(grip - .03f, grip + .02f, .1f, .07f, colours.Light, .04f);
        return new(m.Build(), Grips.Bow(grip, drawn), new Vector3(0, .02f, grip + .4f))
        {
            Projectile = Missile(colours), SightHeight = .3f, AimRoll = -46, HipPosition = new(.24f, -.38f, .8f),
            Parts = [new(Arrow(drawn, colours), PartMotions.Arrow(drawn)),
                new(String(grip - .17f, .86f), PartMotions.String(grip - .17f, .86f, 1)),
                new(String(grip - .17f, .86f), PartMotions.String(grip - .17f, .86f, -1))],
        };
    }

    static Mesh Arrow(float from, GunColours colours)
    {
        var m = new MeshBuilder();
        m.Barrel(from, from + .86f, .011f, .02f, Palette.Wood, sides: 6);
        m.Plate(.014f, edge, (from + .84f, .055f), (from + .98f, .02f), (from + .84f, -.015f));
        foreach (float roll in (ReadOnlySpan<float>)[0, 120, 240])
            using (m.Place(new(0, .02f, 0), Rotations.Euler(0, 0, roll)))
                m.Plate(.008f, colours.Accent, (from + .02f, .008f), (from, .055f), (from + .12f, .055f), (from + .17f, .008f));
        return m.Build();
    }

    static Mesh Missile(GunColours colours)
    {
        var m = new MeshBuilder();
        using (m.Place(new Vector3(0, -.02f, 0))) m.Copy(Arrow(-.92f, colours));
        return m.Build();
    }

    /// <summary>Half of a bowstring, from the tip of the bow to the middle.</summary>
    static Mesh String(float at, float length)
    {
        var m = new MeshBuilder();
        m.Of(Surface.Plaster, .2f, .2f).Box(new(0, -length / 2, at), new(.01f, length, .01f), edge, .002f, jitter: 0);
        return m.Build();
    }

    public static GunLook Crossbow(GunColours colours)
    {
        const float fore = .5f, drawn = .14f;
        var m = new MeshBuilder();
        m.Plate(.1f, colours.Shell, (-.26f, -.07f), (-.26f, .06f), (-.2f, .09f), (.84f, .075f), (.9f, .03f), (.84f, -.03f), (.4f, -.07f));
        m.Plate(.085f, colours.Grip, (-.2f, .08f), (-.2f, -.07f), (-.34f, -.07f), (-.66f, -.2f), (-.7f, -.18f), (-.7f, .05f),
            (-.46f, .09f));
        m.Handle(colours, -.06f);
        foreach (int side in Sides)
            using (m.Place(new(0, .04f, 0), Rotations.Euler(0, 0, side * 90)))
                m.Plate(.07f, colours.Accent, (.74f, .03f), (.86f, .03f), (.88f, .2f), (.78f, .46f), (.6f, .62f), (.57f, .58f),
                    (.72f, .38f), (.78f, .2f));
        m.Scope(-.14f, .3f, .21f, colours, .048f);
        foreach (int side in Sides)
        {
            var span = new Vector3(side * .58f, 0, .6f - drawn);
            m.Of(Surface.Plaster, .2f, .15f).Box(new Vector3(0, .1f, drawn) + span / 2, new(.012f, .012f, span.Length()), edge, .002f,
                yaw: MathF.Atan2(span.X, span.Z) / Rotations.Degree, jitter: 0);
        }
        return new(m.Build(), Grips.Crossbow(fore, drawn), new Vector3(0, .11f, .92f))
        {
            Projectile = Missile(colours), SightHeight = .21f, ScopeFieldOfView = 28, ReloadOffset = new(.12f, -.05f, .3f),
                Parts = [new(Bolt(drawn, colours), PartMotions.Loaded(.74f))],
        };
    }

    static Mesh Bolt(float from, GunColours colours)
    {
        var m = new MeshBuilder();
        using (m.Place(new Vector3(0, .09f, 0))) m.Copy(Arrow(from, colours));
        return m.Build();
    }
}
