using System.Numerics;
using Engine;
using Engine.Animation;
using Engine.Drawing;
using static Content.Spacing;

namespace Content.Fighters;

/// <summary>What each of the six wears on his back and shoulders.</summary>
sealed partial class FighterMesh
{
    void Pack()
    {
        var back = new Vector3(0, .04f, -.19f);
        switch (style.Back)
        {
            case Back.Bedroll:
                Box(Bone.Chest, back, new(.27f, .27f, .14f), Leather, .025f);
                Box(Bone.Chest, back + new Vector3(0, -.03f, -.075f), new(.17f, .13f, .04f), Boot, .014f);
                using (m.Place(At(Bone.Chest) + back + new Vector3(0, .17f, 0), Turn.Euler(0, 0, 90)))
                {
                    m.Shell(default, (int)Bone.Chest, Deep, TintKind.Main, 2, 8, new Ring(-.2f, .04f, .04f), new Ring(-.19f, .066f, .066f),
                        new Ring(.19f, .066f, .066f), new Ring(.2f, .04f, .04f));
                    foreach (int side in Sides)
                        m.Shell(new(0, side * .11f, 0), (int)Bone.Chest, Dark, TintKind.None, 2, 8, new Ring(-.014f, .071f, .071f),
                            new Ring(.014f, .071f, .071f));
                }
                break;
            case Back.Radio:
                Box(Bone.Chest, back, new(.24f, .3f, .12f), Dark, .02f);
                Box(Bone.Chest, back + new Vector3(-.04f, .06f, -.062f), new(.1f, .06f, .016f), Glow, .004f);
                foreach (int i in Sides)
                    Box(Bone.Chest, back + new Vector3(.05f, -.04f + i * .035f, -.064f), new(.06f, .02f, .02f), Metal, .004f);
                Box(Bone.Chest, back + new Vector3(0, -.17f, 0), new(.2f, .06f, .1f), Leather, .014f);
                break;
            case Back.Quiver:
                using (m.Place(At(Bone.Chest) + back + new Vector3(.03f, .02f, .01f), Turn.Euler(0, 0, -29)))
                {
                    m.Shell(default, (int)Bone.Chest, Leather, TintKind.None, 2.4f, 8, new Ring(-.24f, .05f, .045f),
                        new Ring(-.22f, .062f, .056f), new Ring(.18f, .075f, .066f), new Ring(.2f, .08f, .07f),
                        new Ring(.22f, .076f, .066f));
                    for (int i = -1; i <= 1; i++)
                        m.Shell(new(i * .036f, .2f, i * .02f), (int)Bone.Chest, i == 0 ? Glow : Light,
                            i == 0 ? TintKind.Glow : TintKind.None, 2, 6, new Ring(0, .008f, .008f), new Ring(.08f, .008f, .008f),
                            new Ring(.1f, .02f, .02f), new Ring(.17f, .016f, .016f));
                }
                Gear(Bone.Chest, new(0, -.08f, -.01f), Suit, 2.4f, 10, new(-.24f, .2f, .17f, -.03f), new(-.1f, .19f, .16f, -.01f),
                    new(.02f, .175f, .14f));
                break;
            case Back.Reactor:
                Box(Bone.Chest, back, new(.3f, .28f, .13f), Dark, .03f);
                using (m.Place(At(Bone.Chest) + back + new Vector3(0, .01f, -.06f), Turn.Euler(-90, 0)))
                {
                    m.Shell(default, (int)Bone.Chest, Metal, TintKind.None, 2, 10, new Ring(0, .11f, .11f), new Ring(.035f, .1f, .1f));
                    m.Shell(default, (int)Bone.Chest, Glow, TintKind.Glow, 2, 10, new Ring(.03f, .068f, .068f),
                        new Ring(.046f, .05f, .05f));
                }
                foreach (int side in Sides)
                    Gear(Bone.Chest, back + new Vector3(side * .13f, .12f, -.02f), Metal, 2, 6, new(0, .034f, .034f), new(.12f, .03f, .03f),
                        new(.14f, .036f, .036f));
                break;
            case Back.Blades:
                Box(Bone.Chest, back + new Vector3(0, .02f, .03f), new(.16f, .2f, .07f), Dark, .016f);
                foreach (int side in Sides)                        // two, crossed
                    using (m.Place(At(Bone.Chest) + back + new Vector3(0, .04f, -.03f - .012f * side),
                        Turn.Euler(0, 0, side * 41) * Turn.Euler(0, 90)))
                    {
                        m.On((int)Bone.Chest).Slab(.03f, .006f, Metal, (-.03f, -.32f), (0, -.38f), (.03f, -.32f), (.03f, .16f),
                            (-.03f, .16f));
                        m.Slab(.04f, .008f, Leather, (-.02f, .18f), (-.02f, .32f), (.02f, .32f), (.02f, .18f));
                        m.On((int)Bone.Chest, TintKind.Main).Slab(.05f, .008f, Deep, (-.06f, .155f), (-.06f, .185f), (.06f, .185f),
                            (.06f, .155f));
                    }
                break;
            default:
                Box(Bone.Chest, back, new(.25f, .27f, .12f), Dark, .024f);
                foreach (int side in Sides)
                {
                    Gear(Bone.Chest, back + new Vector3(.066f * side, -.02f, -.07f), Metal, 2, 8, new(-.12f, .022f, .022f),
                        new(-.1f, .042f, .042f), new(.1f, .042f, .042f), new(.12f, .022f, .022f));
                    Gear(Bone.Chest, back + new Vector3(.066f * side, .03f, -.07f), Deep, 2, 8, new(-.02f, .045f, .045f),
                        new(.02f, .045f, .045f));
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
                    if (i == 1)
                        DeepArmour(upper, off + new Vector3(.006f * side, .05f - i * .062f, 0), 3, 8, new(-.05f, .1f, .115f),
                            new(0, .092f, .108f), new(.036f, .06f, .075f));
                    else Armour(upper, off + new Vector3(.006f * side, .05f - i * .062f, 0), 3, 8,
                        new(-.05f, .106f - .008f * i, .12f - .008f * i), new(0, .096f, .11f), new(.04f, .06f, .075f));
                break;
            case Shoulder.Slim:
                Armour(upper, off, 2.7f, 8, new(-.075f, .072f, .08f), new(-.055f, .086f, .094f), new(.02f, .088f, .096f),
                    new(.07f, .066f, .074f), new(.09f, .035f, .04f));
                break;
            case Shoulder.Spiked:
                Armour(upper, off, 2.6f, 10, new(-.11f, .09f, .1f), new(-.09f, .118f, .128f), new(.02f, .126f, .138f),
                    new(.09f, .096f, .108f), new(.122f, .05f, .06f));
                foreach (int z in Sides)
                    using (m.Place(At(upper) + off + new Vector3(.07f * side, .075f, z * .055f), Turn.Euler(0, 0, side * -43)))
                        m.Shell(default, (int)upper, Light, TintKind.None, 2, 6, new Ring(-.02f, .03f, .03f), new Ring(.09f, .002f, .002f));
                break;
            case Shoulder.Winged:                                  // a plate that stands out to the side
                Armour(upper, off, 2.8f, 8, new(-.075f, .076f, .086f), new(-.055f, .09f, .1f), new(.03f, .09f, .1f), new(.08f, .06f, .07f));
                using (m.Place(At(upper) + off, Turn.Euler(0, 90)))
                    m.On((int)upper, TintKind.Main).Slab(.17f, .016f, Deep,
                        Mirrored(side, (-.02f, .07f), (.02f, .115f), (.13f, .15f), (.16f, .125f), (.11f, .03f), (.05f, .03f)));
                break;
            default:
                Armour(upper, off, 2.6f, 10, new(-.1f, .078f, .086f), new(-.08f, .1f, .108f), new(.015f, .106f, .114f),
                    new(.08f, .082f, .09f), new(.108f, .04f, .045f));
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
