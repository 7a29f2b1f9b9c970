using System.Numerics;
using Engine.Animation;
using Engine.Drawing;

namespace Content.Fighters;

/// <summary>What tells the six apart: helmets, packs and shoulders.</summary>
sealed partial class FighterMesh
{
    void Helmet()
    {
        bool square = style.Head is Head.Aerial or Head.Comb;
        float wide = style.Head is Head.Brim or Head.Horns ? 1.06f : 1;
        Gear(Bone.Head, default, Dark, 2.4f, 8, new(-.03f, .075f, .08f, -.01f), new(.04f, .1f, .11f, -.01f));
        Armour(Bone.Head, default, square ? 3.4f : 2.5f, 12, new(-.012f, .09f, .1f, -.012f), new(.012f, .134f * wide, .146f, -.004f), new(.08f, .162f * wide, .178f), new(.165f, .165f * wide, .182f, -.004f),
            new(.235f, .142f * wide, .158f, -.012f), new(.284f, .088f, .1f, -.018f), new(.296f, .05f, .06f, -.02f));
        Face();
        foreach (int side in sides)
        {
            Gear(Bone.Head, new(.158f * wide * side, .1f, -.012f), Dark, 2.6f, 6, new(-.052f, .014f, .034f), new(-.036f, .026f, .054f), new(.036f, .026f, .054f), new(.052f, .014f, .034f));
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
                foreach (int side in sides) Gear(Bone.Head, new(.066f * side, .118f, .186f), Glow, 2, 8, new(-.036f, .016f, .012f), new(-.02f, .036f, .02f), new(.02f, .036f, .02f), new(.036f, .016f, .012f));
                break;
            case Head.Hood:                                        // one narrow line
                Mask(Glow, 1, .02f, .1f, .12f);
                break;
            case Head.Horns:                                       // slanted eyes
                foreach (int side in sides) Box(Bone.Head, new(.06f * side, .12f, .19f), new(.09f, .032f, .024f), Glow, .006f, yaw: side * 16, roll: side * 20);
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
            m.Panel(FighterMesh.At(Bone.Head), (int)Bone.Head, colour, tint, square, 12, -reach, reach, height, At(from), At(from + (to - from) * .4f), At(to));
        }
    }

    void Top()
    {
        switch (style.Head)
        {
            case Head.Crest:
                Fin(.05f, Light, TintKind.None, (.16f, .2f), (.19f, .235f), (.13f, .31f), (-.04f, .345f), (-.2f, .3f), (-.215f, .2f), (-.15f, .26f), (0, .28f), (.1f, .25f));
                break;
            case Head.Brim:
                Gear(Bone.Head, new(0, .175f, .018f), Dark, 2.3f, 12, new(-.014f, .215f, .24f), new(0, .235f, .264f), new(.014f, .2f, .22f), new(.026f, .168f, .186f));
                Gear(Bone.Head, new(0, .2f, 0), Leather, 2.4f, 12, new(0, .166f, .182f), new(.03f, .16f, .178f));
                Box(Bone.Head, new(.05f, .24f, .16f), new(.1f, .035f, .02f), Metal, .006f, pitch: -30);
                break;
            case Head.Aerial:
                Box(Bone.Head, new(.15f, .19f, -.07f), new(.05f, .07f, .07f), Metal, .012f);
                Gear(Bone.Head, new(.155f, .22f, -.07f), Metal, 2, 6, new(0, .011f, .011f), new(.24f, .005f, .005f, -.04f));
                Gear(Bone.Head, new(.155f, .46f, -.11f), Glow, 2, 6, new(-.014f, .006f, .006f), new(0, .015f, .015f), new(.014f, .006f, .006f));
                Fin(.2f, Deep, TintKind.Main, (.13f, .2f), (.17f, .225f), (.1f, .29f), (-.12f, .305f), (-.17f, .24f), (-.1f, .25f));
                break;
            case Head.Hood:
                Gear(Bone.Head, new(0, .05f, -.045f), Suit, 2.1f, 12, new(-.12f, .17f, .14f, -.01f), new(-.03f, .2f, .19f), new(.1f, .205f, .2f, -.004f), new(.2f, .18f, .2f, -.006f), new(.275f, .105f, .16f, -.025f), new(.31f, .03f, .08f, -.07f));
                Gear(Bone.Head, new(0, -.05f, -.01f), Suit, 2.2f, 12, new(-.07f, .2f, .17f), new(-.02f, .19f, .165f), new(.06f, .13f, .13f, -.02f));
                break;
            case Head.Horns:
                foreach (int side in sides)
                    Gear(Bone.Head, new(.13f * side, .19f, .02f), Light, 2, 6, new(-.03f, .05f, .05f), new(.04f, .042f, .042f, .005f), new(.11f, .028f, .028f, .03f), new(.17f, .015f, .015f, .065f), new(.215f, .003f, .003f, .11f));
                Fin(.06f, Deep, TintKind.Main, (.17f, .17f), (.19f, .215f), (.05f, .31f), (-.14f, .3f), (-.2f, .2f), (-.1f, .25f), (.06f, .255f));
                break;
            default:
                Fin(.034f, Glow, TintKind.Glow, (.1f, .26f), (.13f, .33f), (.02f, .42f), (-.16f, .43f), (-.29f, .33f), (-.3f, .22f), (-.2f, .19f), (-.12f, .28f), (0, .29f));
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

    void Pack()
    {
        var back = new Vector3(0, .04f, -.19f);
        switch (style.Back)
        {
            case Back.Bedroll:
                Box(Bone.Chest, back, new(.27f, .27f, .14f), Leather, .025f);
                Box(Bone.Chest, back + new Vector3(0, -.03f, -.075f), new(.17f, .13f, .04f), Boot, .014f);
                using (m.Place(Matrix4x4.CreateRotationZ(MathF.PI / 2) * Matrix4x4.CreateTranslation(At(Bone.Chest) + back + new Vector3(0, .17f, 0))))
                {
                    m.Shell(default, (int)Bone.Chest, Deep, TintKind.Main, 2, 8, new Ring(-.2f, .04f, .04f), new Ring(-.19f, .066f, .066f), new Ring(.19f, .066f, .066f), new Ring(.2f, .04f, .04f));
                    foreach (int side in sides) m.Shell(new(0, side * .11f, 0), (int)Bone.Chest, Dark, TintKind.None, 2, 8, new Ring(-.014f, .071f, .071f), new Ring(.014f, .071f, .071f));
                }
                break;
            case Back.Radio:
                Box(Bone.Chest, back, new(.24f, .3f, .12f), Dark, .02f);
                Box(Bone.Chest, back + new Vector3(-.04f, .06f, -.062f), new(.1f, .06f, .016f), Glow, .004f);
                foreach (int i in sides) Box(Bone.Chest, back + new Vector3(.05f, -.04f + i * .035f, -.064f), new(.06f, .02f, .02f), Metal, .004f);
                Box(Bone.Chest, back + new Vector3(0, -.17f, 0), new(.2f, .06f, .1f), Leather, .014f);
                break;
            case Back.Quiver:
                using (m.Place(Matrix4x4.CreateRotationZ(-.5f) * Matrix4x4.CreateTranslation(At(Bone.Chest) + back + new Vector3(.03f, .02f, .01f))))
                {
                    m.Shell(default, (int)Bone.Chest, Leather, TintKind.None, 2.4f, 8, new Ring(-.24f, .05f, .045f), new Ring(-.22f, .062f, .056f), new Ring(.18f, .075f, .066f), new Ring(.2f, .08f, .07f), new Ring(.22f, .076f, .066f));
                    for (int i = -1; i <= 1; i++)
                        m.Shell(new(i * .036f, .2f, i * .02f), (int)Bone.Chest, i == 0 ? Glow : Light, i == 0 ? TintKind.Glow : TintKind.None, 2, 6, new Ring(0, .008f, .008f), new Ring(.08f, .008f, .008f), new Ring(.1f, .02f, .02f), new Ring(.17f, .016f, .016f));
                }
                Gear(Bone.Chest, new(0, -.08f, -.01f), Suit, 2.4f, 10, new(-.24f, .2f, .17f, -.03f), new(-.1f, .19f, .16f, -.01f), new(.02f, .175f, .14f));
                break;
            case Back.Reactor:
                Box(Bone.Chest, back, new(.3f, .28f, .13f), Dark, .03f);
                using (m.Place(Matrix4x4.CreateRotationX(-MathF.PI / 2) * Matrix4x4.CreateTranslation(At(Bone.Chest) + back + new Vector3(0, .01f, -.06f))))
                {
                    m.Shell(default, (int)Bone.Chest, Metal, TintKind.None, 2, 10, new Ring(0, .11f, .11f), new Ring(.035f, .1f, .1f));
                    m.Shell(default, (int)Bone.Chest, Glow, TintKind.Glow, 2, 10, new Ring(.03f, .068f, .068f), new Ring(.046f, .05f, .05f));
                }
                foreach (int side in sides) Gear(Bone.Chest, back + new Vector3(side * .13f, .12f, -.02f), Metal, 2, 6, new(0, .034f, .034f), new(.12f, .03f, .03f), new(.14f, .036f, .036f));
                break;
            case Back.Blades:
                Box(Bone.Chest, back + new Vector3(0, .02f, .03f), new(.16f, .2f, .07f), Dark, .016f);
                foreach (int side in sides)                        // two, crossed
                    using (m.Place(Matrix4x4.CreateRotationY(MathF.PI / 2) * Matrix4x4.CreateRotationZ(side * .72f) * Matrix4x4.CreateTranslation(At(Bone.Chest) + back + new Vector3(0, .04f, -.03f - .012f * side))))
                    {
                        m.On((int)Bone.Chest).Slab(.03f, .006f, Metal, (-.03f, -.32f), (0, -.38f), (.03f, -.32f), (.03f, .16f), (-.03f, .16f));
                        m.Slab(.04f, .008f, Leather, (-.02f, .18f), (-.02f, .32f), (.02f, .32f), (.02f, .18f));
                        m.On((int)Bone.Chest, TintKind.Main).Slab(.05f, .008f, Deep, (-.06f, .155f), (-.06f, .185f), (.06f, .185f), (.06f, .155f));
                    }
                break;
            default:
                Box(Bone.Chest, back, new(.25f, .27f, .12f), Dark, .024f);
                foreach (int side in sides)
                {
                    Gear(Bone.Chest, back + new Vector3(.066f * side, -.02f, -.07f), Metal, 2, 8, new(-.12f, .022f, .022f), new(-.1f, .042f, .042f), new(.1f, .042f, .042f), new(.12f, .022f, .022f));
                    Gear(Bone.Chest, back + new Vector3(.066f * side, .03f, -.07f), Deep, 2, 8, new(-.02f, .045f, .045f), new(.02f, .045f, .045f));
                }
                break;
        }
    }

    void Pauldron(Bone upper, int side)
    {
        var off = new Vector3(.034f * side, 0, 0);
        switch (style.Shoulder)
        {
            case Shoulder.Plates:                                  // three that overlap
                for (int i = 0; i < 3; i++)
                    if (i == 1) DeepArmour(upper, off + new Vector3(.006f * side, .05f - i * .062f, 0), 3, 8, new(-.05f, .1f, .115f), new(0, .092f, .108f), new(.036f, .06f, .075f));
                    else Armour(upper, off + new Vector3(.006f * side, .05f - i * .062f, 0), 3, 8, new(-.05f, .106f - .008f * i, .12f - .008f * i), new(0, .096f, .11f), new(.04f, .06f, .075f));
                break;
            case Shoulder.Slim:
                Armour(upper, off, 2.7f, 8, new(-.075f, .072f, .08f), new(-.055f, .086f, .094f), new(.02f, .088f, .096f), new(.07f, .066f, .074f), new(.09f, .035f, .04f));
                break;
            case Shoulder.Spiked:
                Armour(upper, off, 2.6f, 10, new(-.11f, .09f, .1f), new(-.09f, .118f, .128f), new(.02f, .126f, .138f), new(.09f, .096f, .108f), new(.122f, .05f, .06f));
                foreach (int z in sides)
                    using (m.Place(Matrix4x4.CreateRotationZ(-side * .75f) * Matrix4x4.CreateTranslation(At(upper) + off + new Vector3(.07f * side, .075f, z * .055f))))
                        m.Shell(default, (int)upper, Light, TintKind.None, 2, 6, new Ring(-.02f, .03f, .03f), new Ring(.09f, .002f, .002f));
                break;
            case Shoulder.Winged:                                  // a plate that stands out to the side
                Armour(upper, off, 2.8f, 8, new(-.075f, .076f, .086f), new(-.055f, .09f, .1f), new(.03f, .09f, .1f), new(.08f, .06f, .07f));
                using (m.Place(Matrix4x4.CreateRotationY(MathF.PI / 2) * Matrix4x4.CreateTranslation(At(upper) + off)))
                    m.On((int)upper, TintKind.Main).Slab(.17f, .016f, Deep, Mirrored(side, (-.02f, .07f), (.02f, .115f), (.13f, .15f), (.16f, .125f), (.11f, .03f), (.05f, .03f)));
                break;
            default:
                Armour(upper, off, 2.6f, 10, new(-.1f, .078f, .086f), new(-.08f, .1f, .108f), new(.015f, .106f, .114f), new(.08f, .082f, .09f), new(.108f, .04f, .045f));
                DeepArmour(upper, off + new Vector3(0, -.095f, 0), 2.6f, 10, new(-.03f, .08f, .086f), new(.01f, .092f, .1f));
                break;
        }
    }

    static (float, float)[] Mirrored(int side, params ReadOnlySpan<(float Ahead, float Up)> outline)
    {
        var mirrored = new (float, float)[outline.Length];
        for (int i = 0; i < outline.Length; i++) mirrored[i] = (outline[i].Ahead * side, outline[i].Up);
        return mirrored;
    }
}
