using System.Numerics;
using Engine;
using Engine.Animation;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Characters;

enum Eyes { Band, Line, Round, Slanted, Cross }

/// <summary>Helmets with a dome and a dark visor, and their attachments.</summary>
sealed partial class CharacterMesh
{
    public void CrestedHelmet()
    {
        using var _ = Sized();
        Dome(Eyes.Band);
        Fin(.05f, Light, TintKind.None, (.16f, .2f), (.19f, .235f), (.13f, .31f), (-.04f, .345f), (-.2f, .3f), (-.215f, .2f), (-.15f, .26f),
            (0, .28f), (.1f, .25f));
    }

    public void BrimmedHelmet()
    {
        using var _ = Sized();
        Dome(Eyes.Band, width: 1.06f);
        Gear(Bone.Head, new(0, .175f, .018f), Dark, 2.3f, 12, new(-.014f, .235f, .26f), new(0, .26f, .29f), new(.014f, .22f, .24f),
            new(.026f, .168f, .186f));
        Gear(Bone.Head, new(0, .2f, 0), Leather, 2.4f, 12, new(0, .166f, .182f), new(.03f, .16f, .178f));
        Box(Bone.Head, new(.05f, .24f, .16f), new(.1f, .035f, .02f), Metal, .006f, pitch: -30);
    }

    public void SignalHelmet()
    {
        using var _ = Sized();
        Dome(Eyes.Round, squareness: 3.4f);
        Box(Bone.Head, new(.15f, .19f, -.07f), new(.05f, .07f, .07f), Metal, .012f);
        Gear(Bone.Head, new(.155f, .22f, -.07f), Metal, 2, 6, new(0, .013f, .013f), new(.26f, .007f, .007f, -.04f));
        Gear(Bone.Head, new(.155f, .48f, -.11f), Glow, 2, 6, new(-.018f, .008f, .008f), new(0, .02f, .02f), new(.018f, .008f, .008f));
        Fin(.2f, Deep, TintKind.Main, (.13f, .2f), (.17f, .225f), (.1f, .29f), (-.12f, .305f), (-.17f, .24f), (-.1f, .25f));
    }

    /// <summary>A cross over the whole helmet, visible from every side.</summary>
    public void CrossHelmet()
    {
        using var _ = Sized();
        Dome(Eyes.Band, width: 1.05f, colour: Light);
        Fin(.085f, Plate, TintKind.Main, (.13f, .175f), (.186f, .19f), (.16f, .262f), (.085f, .305f), (-.06f, .318f), (-.15f, .285f),
            (-.196f, .2f), (-.15f, .2f), (0, .26f));
        using (m.Place(At(Bone.Head) + new Vector3(0, 0, -.01f), Rotations.Yaw(90)))
            m.On((int)Bone.Head, TintKind.Main).Slab(.085f, .008f, Plate, (.13f, .17f), (.19f, .18f), (.155f, .265f), (.08f, .31f),
                (-.08f, .31f),
                (-.155f, .265f), (-.19f, .18f), (-.13f, .17f), (0, .24f));
    }

    public void HornedHelmet()
    {
        using var _ = Sized();
        Dome(Eyes.Slanted, width: 1.06f);
        foreach (int side in Sides)
            using (m.Place(At(Bone.Head) + new Vector3(.14f * side, .19f, .01f), Rotations.Euler(0, 0, side * -34)))
                Horn(.052f, .3f, .13f);
        Fin(.06f, Deep, TintKind.Main, (.17f, .17f), (.19f, .215f), (.05f, .31f), (-.14f, .3f), (-.2f, .2f), (-.1f, .25f), (.06f, .255f));
    }

    void Horn(float thick, float length, float bend) => m.Shell(default, (int)Bone.Head, Light, TintKind.None, 2, 6,
        new Ring(-.03f, thick, thick), new Ring(length * .25f, thick * .85f, thick * .85f, bend * .06f),
        new Ring(length * .6f, thick * .5f, thick * .5f, bend * .38f), new Ring(length, .003f, .003f, bend));

    /// <summary>A transverse crest from ear to ear. Near walls, a larger one hides the crosshair over the shoulder more often.</summary>
    public void PlumedHelmet()
    {
        using var _ = Sized();
        Dome(Eyes.Cross, squareness: 3.4f);
        using (m.Place(At(Bone.Head) + new Vector3(0, 0, -.03f), Rotations.Yaw(90)))
        {
            m.On((int)Bone.Head).Slab(.07f, .01f, Dark, (.19f, .17f), (.2f, .22f), (.13f, .3f), (0, .33f), (-.13f, .3f), (-.2f, .22f),
                (-.19f, .17f), (-.1f, .24f), (.1f, .24f));
            m.On((int)Bone.Head, TintKind.Main).Slab(.05f, .012f, Plate, (.2f, .2f), (.25f, .2f), (.225f, .29f), (.145f, .36f), (0, .39f),
                (-.145f, .36f), (-.225f, .29f), (-.25f, .2f), (-.2f, .2f), (-.13f, .29f), (0, .32f), (.13f, .29f));
        }
    }

    /// <summary>A helmet with listening equipment.</summary>
    public void DishHelmet()
    {
        using var _ = Sized();
        Dome(Eyes.Round);
        foreach (int side in Sides)
            using (m.Place(At(Bone.Head) + new Vector3(.17f * side, .13f, -.01f), Rotations.Euler(0, side * 24, side * -90)))
            {
                m.Shell(default, (int)Bone.Head, Dark, TintKind.None, 2, 8, new Ring(-.02f, .04f, .04f), new Ring(.04f, .04f, .04f));
                m.Shell(default, (int)Bone.Head, Plate, TintKind.Main, 2, 12, new Ring(.02f, .05f, .05f), new Ring(.05f, .12f, .12f),
                    new Ring(.095f, .16f, .16f));
                m.Shell(default, (int)Bone.Head, Dark, TintKind.None, 2, 12, new Ring(.09f, .135f, .135f), new Ring(.1f, .13f, .13f));
                m.Shell(default, (int)Bone.Head, Glow, TintKind.Glow, 2, 8, new Ring(.1f, .06f, .06f), new Ring(.11f, .055f, .055f));
            }
        Fin(.05f, Deep, TintKind.Main, (.16f, .19f), (.18f, .22f), (.1f, .305f), (-.12f, .31f), (-.2f, .2f), (-.1f, .25f));
    }

    /// <summary>Swept-back quills.</summary>
    public void ManedHelmet()
    {
        using var _ = Sized();
        Dome(Eyes.Slanted);
        for (int row = 0; row < 4; row++)
            for (int i = -1; i <= 1; i++)
                using (m.Place(At(Bone.Head) + new Vector3(i * (.05f + row * .012f), .285f - row * row * .018f, .07f - row * .08f),
                    Rotations.Euler(-24 - row * 22, 0, i * -20)))
                    m.Shell(default, (int)Bone.Head, i == 0 ? Glow : Light, i == 0 ? TintKind.Glow : TintKind.None, 2, 5,
                        new Ring(-.04f, .034f, .034f), new Ring(.05f, .027f, .027f), new Ring(.2f - Math.Abs(i) * .04f, .002f, .002f));
    }

    /// <summary>Two high fins, and goggles on the forehead.</summary>
    public void FlightHelmet()
    {
        using var _ = Sized();
        Dome(Eyes.Band);
        foreach (int side in Sides)
        {
            using (m.Place(At(Bone.Head) + new Vector3(.172f * side, .1f, 0), Rotations.Euler(0, side * 6, side * -9)))
                m.On((int)Bone.Head, TintKind.Main).Slab(.028f, .008f, Plate, (.07f, .02f), (.05f, .1f), (-.07f, .3f), (-.2f, .4f),
                    (-.17f, .2f), (-.13f, .05f), (-.06f, -.02f));
            Gear(Bone.Head, new(.066f * side, .235f, .135f), Metal, 2.4f, 8, new(-.034f, .04f, .02f), new(-.02f, .058f, .04f),
                new(.02f, .058f, .036f), new(.034f, .04f, .02f));
            Gear(Bone.Head, new(.066f * side, .236f, .158f), Glow, 2.4f, 8, new(-.022f, .026f, .012f), new(0, .04f, .022f),
                new(.022f, .026f, .012f));
        }
    }

    // ---- shared parts ----

    /// <summary>A dome in the player's colour or a given one.</summary>
    void Dome(Eyes eyes, float squareness = 2.5f, float width = 1, uint colour = 0)
    {
        Neck();
        m.Shell(At(Bone.Head), (int)Bone.Head, colour == 0 ? Plate : colour, colour == 0 ? TintKind.Main : TintKind.None, squareness, 12,
            new Ring(-.012f, .09f, .1f, -.012f), new Ring(.012f, .134f * width, .146f, -.004f), new Ring(.08f, .162f * width, .178f),
            new Ring(.165f, .165f * width, .182f, -.004f), new Ring(.235f, .142f * width, .158f, -.012f),
            new Ring(.284f, .088f, .1f, -.018f), new Ring(.296f, .05f, .06f, -.02f));
        Face(eyes, squareness, width);
        foreach (int side in Sides)
        {
            Gear(Bone.Head, new(.158f * width * side, .1f, -.012f), Dark, 2.6f, 6, new(-.052f, .014f, .034f), new(-.036f, .026f, .054f),
                new(.036f, .026f, .054f), new(.052f, .014f, .034f));
            Box(Bone.Head, new(.186f * width * side, .1f, -.012f), new(.012f, .036f, .05f), Metal, .004f);
        }
    }

    void Neck() => Gear(Bone.Head, default, Dark, 2.4f, 8, new(-.03f, .075f, .08f, -.01f), new(.04f, .1f, .11f, -.01f));

    /// <summary>A dark visor with a lamp of a given shape.</summary>
    void Face(Eyes eyes, float squareness, float width)
    {
        Mask(Dark, 2, .012f, .05f, .178f);
        switch (eyes)
        {
            case Eyes.Round:
                foreach (int side in Sides)
                    Gear(Bone.Head, new(.066f * side, .118f, .186f), Glow, 2, 8, new(-.036f, .016f, .012f), new(-.02f, .036f, .02f),
                        new(.02f, .036f, .02f), new(.036f, .016f, .012f));
                break;
            case Eyes.Line:
                Mask(Glow, 1, .02f, .1f, .12f);
                break;
            case Eyes.Slanted:
                foreach (int side in Sides)
                    Box(Bone.Head, new(.06f * side, .12f, .19f), new(.09f, .032f, .024f), Glow, .006f, yaw: side * 16, roll: side * 20);
                break;
            case Eyes.Cross:
                Mask(Glow, 1, .018f, .122f, .146f);
                Box(Bone.Head, new(0, .092f, .192f), new(.028f, .06f, .02f), Glow, .005f);
                break;
            default:
                Mask(Glow, 1, .02f, .1f, .148f);
                break;
        }

        // Follows the helmet with this number of faces on each side of the front.
        void Mask(uint colour, int reach, float height, float from, float to)
        {
            Ring At(float y)
            {
                float t = Math.Clamp((y - .012f) / .068f, 0, 1), over = Math.Max(0, y - .165f) / .07f;
                return new(y, (.134f + .03f * t - .02f * over) * width, .146f + .034f * t - .024f * over, -.004f + .003f * t);
            }
            m.Panel(CharacterMesh.At(Bone.Head), (int)Bone.Head, colour, colour == Glow ? TintKind.Glow : TintKind.None, squareness, 12,
                -reach, reach, height, At(from), At(from + (to - from) * .4f), At(to));
        }
    }

    /// <summary>A vertical plate from front to back, with an outline of (forward, up).</summary>
    void Fin(float thickness, uint colour, TintKind tint, params ReadOnlySpan<(float, float)> outline)
    {
        using var _ = m.Place(At(Bone.Head));
        m.On((int)Bone.Head, tint).Slab(thickness, .008f, colour, outline);
    }
}
