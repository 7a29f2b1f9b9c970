using Engine.Animation;
using Engine.Drawing;
using static Content.Spacing;

namespace Content.Fighters;

/// <summary>The six helmets, by which one knows them first.</summary>
sealed partial class FighterMesh
{
    void Helmet()
    {
        bool square = style.Head is Head.Aerial or Head.Comb;
        float wide = style.Head is Head.Brim or Head.Horns ? 1.06f : 1;
        Gear(Bone.Head, default, Dark, 2.4f, 8, new(-.03f, .075f, .08f, -.01f), new(.04f, .1f, .11f, -.01f));
        Armour(Bone.Head, default, square ? 3.4f : 2.5f, 12, new(-.012f, .09f, .1f, -.012f), new(.012f, .134f * wide, .146f, -.004f),
            new(.08f, .162f * wide, .178f), new(.165f, .165f * wide, .182f, -.004f),
            new(.235f, .142f * wide, .158f, -.012f), new(.284f, .088f, .1f, -.018f), new(.296f, .05f, .06f, -.02f));
        Face();
        foreach (int side in Sides)
        {
            Gear(Bone.Head, new(.158f * wide * side, .1f, -.012f), Dark, 2.6f, 6, new(-.052f, .014f, .034f), new(-.036f, .026f, .054f),
                new(.036f, .026f, .054f), new(.052f, .014f, .034f));
            Box(Bone.Head, new(.186f * wide * side, .1f, -.012f), new(.012f, .036f, .05f), Metal, .004f);
        }
        Top();
    }

    /// <summary>A dark mask with a light of its own shape.</summary>
    void Face()
    {
        float square = style.Head is Head.Aerial or Head.Comb ? 3.4f : 2.5f, wide = style.Head is Head.Brim or Head.Horns ? 1.06f : 1;
        Mask(Dark, 2, .012f, .05f, .178f);
        switch (style.Head)
        {
            case Head.Aerial:                                      // two round eyes
                foreach (int side in Sides)
                    Gear(Bone.Head, new(.066f * side, .118f, .186f), Glow, 2, 8, new(-.036f, .016f, .012f), new(-.02f, .036f, .02f),
                        new(.02f, .036f, .02f), new(.036f, .016f, .012f));
                break;
            case Head.Hood:                                        // one narrow line
                Mask(Glow, 1, .02f, .1f, .12f);
                break;
            case Head.Horns:                                       // slanted eyes
                foreach (int side in Sides)
                    Box(Bone.Head, new(.06f * side, .12f, .19f), new(.09f, .032f, .024f), Glow, .006f, yaw: side * 16, roll: side * 20);
                break;
            case Head.Comb:                                        // a cross
                Mask(Glow, 1, .018f, .122f, .146f);
                Mask(Glow, 0, .02f, .062f, .122f, .3f);
                break;
            default:                                               // a broad band
                Mask(Glow, 1, .02f, .1f, .148f);
                break;
        }

        // Follows the helmet, so many faces to each side of the front.
        void Mask(uint colour, int reach, float height, float from, float to, float narrow = 1)
        {
            Ring At(float y)
            {
                float t = Math.Clamp((y - .012f) / .068f, 0, 1), over = Math.Max(0, y - .165f) / .07f;
                return new(y, (.134f + .03f * t - .02f * over) * wide, .146f + .034f * t - .024f * over, -.004f + .003f * t);
            }
            var tint = colour == Glow ? TintKind.Glow : TintKind.None;
            if (narrow < 1) { Box(Bone.Head, new(0, (from + to) / 2, .192f), new(.028f, to - from, .02f), colour, .005f); return; }
            m.Panel(FighterMesh.At(Bone.Head), (int)Bone.Head, colour, tint, square, 12, -reach, reach, height, At(from),
                At(from + (to - from) * .4f), At(to));
        }
    }

    void Top()
    {
        switch (style.Head)
        {
            case Head.Crest:
                Fin(.05f, Light, TintKind.None, (.16f, .2f), (.19f, .235f), (.13f, .31f), (-.04f, .345f), (-.2f, .3f), (-.215f, .2f),
                    (-.15f, .26f), (0, .28f), (.1f, .25f));
                break;
            case Head.Brim:
                Gear(Bone.Head, new(0, .175f, .018f), Dark, 2.3f, 12, new(-.014f, .215f, .24f), new(0, .235f, .264f), new(.014f, .2f, .22f),
                    new(.026f, .168f, .186f));
                Gear(Bone.Head, new(0, .2f, 0), Leather, 2.4f, 12, new(0, .166f, .182f), new(.03f, .16f, .178f));
                Box(Bone.Head, new(.05f, .24f, .16f), new(.1f, .035f, .02f), Metal, .006f, pitch: -30);
                break;
            case Head.Aerial:
                Box(Bone.Head, new(.15f, .19f, -.07f), new(.05f, .07f, .07f), Metal, .012f);
                Gear(Bone.Head, new(.155f, .22f, -.07f), Metal, 2, 6, new(0, .011f, .011f), new(.24f, .005f, .005f, -.04f));
                Gear(Bone.Head, new(.155f, .46f, -.11f), Glow, 2, 6, new(-.014f, .006f, .006f), new(0, .015f, .015f),
                    new(.014f, .006f, .006f));
                Fin(.2f, Deep, TintKind.Main, (.13f, .2f), (.17f, .225f), (.1f, .29f), (-.12f, .305f), (-.17f, .24f), (-.1f, .25f));
                break;
            case Head.Hood:
                Gear(Bone.Head, new(0, .05f, -.045f), Suit, 2.1f, 12, new(-.12f, .17f, .14f, -.01f), new(-.03f, .2f, .19f),
                    new(.1f, .205f, .2f, -.004f), new(.2f, .18f, .2f, -.006f), new(.275f, .105f, .16f, -.025f),
                    new(.31f, .03f, .08f, -.07f));
                Gear(Bone.Head, new(0, -.05f, -.01f), Suit, 2.2f, 12, new(-.07f, .2f, .17f), new(-.02f, .19f, .165f),
                    new(.06f, .13f, .13f, -.02f));
                break;
            case Head.Horns:
                foreach (int side in Sides)
                    Gear(Bone.Head, new(.13f * side, .19f, .02f), Light, 2, 6, new(-.03f, .05f, .05f), new(.04f, .042f, .042f, .005f),
                        new(.11f, .028f, .028f, .03f), new(.17f, .015f, .015f, .065f), new(.215f, .003f, .003f, .11f));
                Fin(.06f, Deep, TintKind.Main, (.17f, .17f), (.19f, .215f), (.05f, .31f), (-.14f, .3f), (-.2f, .2f), (-.1f, .25f),
                    (.06f, .255f));
                break;
            default:
                Fin(.034f, Glow, TintKind.Glow, (.1f, .26f), (.13f, .33f), (.02f, .42f), (-.16f, .43f), (-.29f, .33f), (-.3f, .22f),
                    (-.2f, .19f), (-.12f, .28f), (0, .29f));
                Fin(.06f, Dark, TintKind.None, (.15f, .2f), (.17f, .25f), (.03f, .315f), (-.14f, .3f), (-.2f, .2f), (-.1f, .2f));
                break;
        }
    }

    /// <summary>A plate that stands on the head from front to back: its outline is (ahead, up).</summary>
    void Fin(float thickness, uint colour, TintKind tint, params ReadOnlySpan<(float, float)> outline)
    {
        using var _ = m.Place(At(Bone.Head));
        m.On((int)Bone.Head, tint).Slab(thickness, .008f, colour, outline);
    }
}
