using System.Numerics;
using Engine;
using Engine.Animation;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Characters;

/// <summary>Heads with their own shapes: a hood, masks, and box-shaped helmets.</summary>
sealed partial class CharacterMesh
{
    public void DeepHood()
    {
        using var _ = Sized();
        Dome(Eyes.Line);
        Gear(Bone.Head, new(0, .05f, -.045f), Suit, 2.1f, 12, new(-.12f, .17f, .14f, -.01f), new(-.03f, .205f, .19f),
            new(.1f, .212f, .2f, -.004f), new(.2f, .185f, .2f, -.01f), new(.285f, .11f, .16f, -.045f), new(.34f, .03f, .07f, -.13f));
        Gear(Bone.Head, new(0, -.05f, -.01f), Suit, 2.2f, 12, new(-.07f, .22f, .18f), new(-.02f, .2f, .17f), new(.06f, .13f, .13f, -.02f));
        // The edge around the face has the player's colour.
        m.Panel(At(Bone.Head) + new Vector3(0, .05f, -.045f), (int)Bone.Head, Plate, TintKind.Main, 2.1f, 12, -2, 2, .014f,
            new(.165f, .195f, .2f, -.006f), new(.2f, .185f, .2f, -.01f), new(.25f, .142f, .178f, -.03f));
    }

    /// <summary>A flat-topped helmet with an eye slit.</summary>
    public void BucketHelmet()
    {
        using var _ = Sized();
        Neck();
        Armour(Bone.Head, default, 3, 12, new(-.05f, .14f, .15f), new(-.03f, .168f, .185f), new(.25f, .176f, .192f),
            new(.275f, .158f, .172f));
        Gear(Bone.Head, default, Light, 3, 12, new(.19f, .18f, .196f), new(.2f, .186f, .202f), new(.225f, .186f, .202f),
            new(.235f, .18f, .196f));
        Slit(.174f, .19f, .1f, .165f, 2);
        foreach (int side in Sides)
            for (int i = 0; i < 3; i++) Box(Bone.Head, new(side * (.05f + i * .028f), .02f, .195f - i * .016f),
                new(.014f, .05f, .02f), Dark, .004f);
    }

    /// <summary>A box deep in its collar, with a T-shaped lamp.</summary>
    public void GreatHelm()
    {
        using var _ = Sized();
        Neck();
        Armour(Bone.Head, default, 4, 8, new(-.04f, .12f, .14f), new(-.02f, .15f, .172f), new(.13f, .158f, .188f), new(.25f, .15f, .17f),
            new(.3f, .1f, .11f, -.01f));
        Fin(.03f, Light, TintKind.None, (.19f, -.03f), (.215f, .13f), (.2f, .25f), (.14f, .325f), (-.06f, .33f), (-.06f, .29f), (.1f, .28f),
            (.165f, .2f), (.165f, -.03f));
        foreach (int side in Sides) Box(Bone.Head, new(side * .066f, .135f, .184f), new(.1f, .028f, .02f), Glow, .004f, yaw: side * 9);
        DeepArmour(Bone.Chest, new(0, .19f, -.01f), 2.6f, 10, new(0, .2f, .17f), new(.05f, .235f, .2f), new(.15f, .225f, .19f, -.02f),
            new(.155f, .19f, .16f, -.02f), new(.08f, .17f, .14f));
    }

    /// <summary>A plague doctor's mask below a hat.</summary>
    public void BeakedMask()
    {
        using var _ = Sized();
        Neck();
        Gear(Bone.Head, default, Suit, 2.3f, 12, new(-.04f, .12f, .13f, -.01f), new(.02f, .152f, .16f, -.01f),
            new(.13f, .16f, .172f, -.008f),
            new(.22f, .14f, .15f, -.01f), new(.25f, .1f, .1f, -.01f));
        using (m.Place(At(Bone.Head) + new Vector3(0, .085f, .1f), Rotations.Euler(90, 0)))
            m.Shell(default, (int)Bone.Head, Plate, TintKind.Main, 2.2f, 8, new Ring(0, .11f, .1f), new Ring(.07f, .095f, .085f),
                new Ring(.15f, .06f, .055f, .016f), new Ring(.25f, .032f, .03f, .05f), new Ring(.34f, .006f, .006f, .105f));
        foreach (int side in Sides)
            using (m.Place(At(Bone.Head) + new Vector3(.07f * side, .14f, .135f), Rotations.Euler(84, side * 26)))
            {
                m.Shell(default, (int)Bone.Head, Metal, TintKind.None, 2, 8, new Ring(0, .046f, .046f), new Ring(.03f, .046f, .046f));
                m.Shell(default, (int)Bone.Head, Glow, TintKind.Glow, 2, 8, new Ring(.02f, .034f, .034f), new Ring(.038f, .028f, .028f));
            }
        Gear(Bone.Head, new(0, .215f, -.01f), Dark, 2, 12, new(-.008f, .22f, .22f), new(.006f, .236f, .236f), new(.018f, .2f, .2f));
        Gear(Bone.Head, new(0, .225f, -.01f), Dark, 2, 12, new(0, .14f, .145f), new(.13f, .125f, .13f, -.01f),
            new(.145f, .1f, .1f, -.012f));
        DeepArmour(Bone.Head, new(0, .235f, -.01f), 2, 12, new(0, .146f, .15f), new(.035f, .142f, .147f, -.002f));
    }

    /// <summary>A gas mask with two filters and a hose, below a bowl-shaped helmet.</summary>
    public void GasMask()
    {
        using var _ = Sized();
        Neck();
        Gear(Bone.Head, default, Suit, 2.4f, 12, new(-.03f, .12f, .13f, -.01f), new(.02f, .15f, .162f), new(.15f, .156f, .17f),
            new(.2f, .13f, .14f));
        foreach (int side in Sides)
        {
            using (m.Place(At(Bone.Head) + new Vector3(.066f * side, .118f, .14f), Rotations.Euler(90, side * 14)))
            {
                m.Shell(default, (int)Bone.Head, Metal, TintKind.None, 2, 8, new Ring(0, .054f, .054f), new Ring(.034f, .05f, .05f));
                m.Shell(default, (int)Bone.Head, Glow, TintKind.Glow, 2, 8, new Ring(.02f, .04f, .04f), new Ring(.042f, .034f, .034f));
            }
            using (m.Place(At(Bone.Head) + new Vector3(.07f * side, .02f, .13f), Rotations.Euler(70, side * 42)))
                m.Shell(default, (int)Bone.Head, Leather, TintKind.None, 2, 8, new Ring(0, .03f, .03f), new Ring(.03f, .046f, .046f),
                    new Ring(.1f, .046f, .046f), new Ring(.11f, .036f, .036f));
        }
        Gear(Bone.Head, new(0, .02f, .16f), Dark, 2.4f, 8, new(-.04f, .04f, .03f), new(-.02f, .056f, .05f), new(.04f, .05f, .04f));
        Armour(Bone.Head, new(0, .155f, -.012f), 2.1f, 14, new(-.012f, .2f, .225f), new(.004f, .232f, .262f), new(.022f, .19f, .21f),
            new(.085f, .172f, .19f), new(.135f, .118f, .13f), new(.155f, .05f, .055f));
    }

    /// <summary>A dark eye slit with a lamp, for helmets with straight walls.</summary>
    void Slit(float width, float depth, float from, float to, int reach)
    {
        m.Panel(At(Bone.Head), (int)Bone.Head, Dark, TintKind.None, 3, 12, -reach, reach, .01f, new(from, width, depth),
            new(to, width, depth));
        m.Panel(At(Bone.Head), (int)Bone.Head, Glow, TintKind.Glow, 3, 12, 1 - reach, reach - 1, .018f,
            new(from + .02f, width, depth), new(to - .02f, width, depth));
    }
}
