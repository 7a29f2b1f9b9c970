using System.Numerics;
using Engine;
using Engine.Animation;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Characters;

/// <summary>Backpacks and equipment on the back.</summary>
sealed partial class CharacterMesh
{
    /// <summary>The middle of the back, relative to the chest bone.</summary>
    static readonly Vector3 back = new(0, .04f, -.19f);

    public void AirTanks()
    {
        using var _ = Sized();
        Box(Bone.Chest, back, new(.25f, .27f, .12f), Dark, .024f);
        foreach (int side in Sides)
        {
            Gear(Bone.Chest, back + new Vector3(.066f * side, -.02f, -.07f), Metal, 2, 8, new(-.14f, .022f, .022f),
                new(-.12f, .048f, .048f), new(.12f, .048f, .048f), new(.14f, .022f, .022f));
            Gear(Bone.Chest, back + new Vector3(.066f * side, .03f, -.07f), Light, 2, 8, new(-.02f, .052f, .052f), new(.02f, .052f, .052f));
        }
    }

    public void Bedroll()
    {
        using var _ = Sized();
        Box(Bone.Chest, back, new(.27f, .27f, .14f), Leather, .025f);
        Box(Bone.Chest, back + new Vector3(0, -.03f, -.075f), new(.17f, .13f, .04f), Boot, .014f);
        Roll(back + new Vector3(0, .18f, 0), .22f, .075f);
    }

    /// <summary>A rolled blanket across the back.</summary>
    void Roll(Vector3 at, float half, float thick)
    {
        using var _ = m.Place(At(Bone.Chest) + at, Rotations.Euler(0, 0, 90));
        m.Shell(default, (int)Bone.Chest, Deep, TintKind.Main, 2, 8, new Ring(-half, thick * .6f, thick * .6f),
            new Ring(.01f - half, thick, thick),
            new Ring(half - .01f, thick, thick), new Ring(half, thick * .6f, thick * .6f));
        foreach (int side in Sides)
            m.Shell(new(0, side * half * .55f, 0), (int)Bone.Chest, Dark, TintKind.None, 2, 8,
                new Ring(-.014f, thick + .006f, thick + .006f),
                new Ring(.014f, thick + .006f, thick + .006f));
    }

    public void Radio()
    {
        using var _ = Sized();
        Box(Bone.Chest, back, new(.24f, .3f, .12f), Dark, .02f);
        Box(Bone.Chest, back + new Vector3(-.04f, .06f, -.062f), new(.1f, .06f, .016f), Glow, .004f);
        foreach (int i in Sides)
            Box(Bone.Chest, back + new Vector3(.05f, -.04f + i * .035f, -.064f), new(.06f, .02f, .02f), Metal, .004f);
        Box(Bone.Chest, back + new Vector3(0, -.17f, 0), new(.2f, .06f, .1f), Leather, .014f);
    }

    /// <summary>A white box with a cross, and a stretcher next to it.</summary>
    public void MedicineChest()
    {
        using var _ = Sized();
        var middle = back + new Vector3(0, .01f, -.03f);
        Box(Bone.Chest, middle, new(.36f, .34f, .17f), Light, .035f);
        Box(Bone.Chest, middle + new Vector3(0, 0, -.088f), new(.2f, .062f, .02f), Plate, .006f, tint: TintKind.Main);
        Box(Bone.Chest, middle + new Vector3(0, 0, -.088f), new(.062f, .2f, .02f), Plate, .006f, tint: TintKind.Main);
        foreach (int side in Sides)
            Gear(Bone.Chest, middle + new Vector3(.225f * side, .02f, 0), Deep, 2, 8, new(-.26f, .03f, .03f), new(-.25f, .044f, .044f),
                new(.25f, .044f, .044f), new(.26f, .03f, .03f));
    }

    public void CrossedBlades()
    {
        using var _ = Sized();
        Box(Bone.Chest, back + new Vector3(0, .02f, .03f), new(.16f, .2f, .07f), Dark, .016f);
        foreach (int side in Sides)
            using (m.Place(At(Bone.Chest) + back + new Vector3(0, .04f, -.03f - .014f * side),
                Rotations.Euler(0, 0, side * 41) * Rotations.Euler(0, 90)))
            {
                m.On((int)Bone.Chest).Slab(.03f, .006f, Metal, (-.036f, -.34f), (0, -.42f), (.036f, -.34f), (.036f, .16f), (-.036f, .16f));
                m.Slab(.04f, .008f, Leather, (-.02f, .18f), (-.02f, .34f), (.02f, .34f), (.02f, .18f));
                m.On((int)Bone.Chest, TintKind.Main).Slab(.05f, .008f, Deep, (-.07f, .155f), (-.07f, .185f), (.07f, .185f), (.07f, .155f));
            }
    }

    public void Reactor()
    {
        using var _ = Sized();
        Box(Bone.Chest, back, new(.3f, .28f, .13f), Dark, .03f);
        using (m.Place(At(Bone.Chest) + back + new Vector3(0, .01f, -.06f), Rotations.Euler(-90, 0)))
        {
            m.Shell(default, (int)Bone.Chest, Metal, TintKind.None, 2, 10, new Ring(0, .11f, .11f), new Ring(.035f, .1f, .1f));
            m.Shell(default, (int)Bone.Chest, Glow, TintKind.Glow, 2, 10, new Ring(.03f, .068f, .068f), new Ring(.046f, .05f, .05f));
        }
        foreach (int side in Sides)
            Gear(Bone.Chest, back + new Vector3(side * .13f, .12f, -.02f), Metal, 2, 6, new(0, .034f, .034f), new(.12f, .03f, .03f),
                new(.14f, .036f, .036f));
    }

    public void Sledgehammer()
    {
        using var _ = Sized();
        Box(Bone.Chest, back + new Vector3(0, .02f, .02f), new(.2f, .22f, .09f), Dark, .02f);
        using var slung = m.Place(At(Bone.Chest) + back + new Vector3(0, .02f, -.06f), Rotations.Euler(0, 0, -38));
        m.Shell(default, (int)Bone.Chest, Leather, TintKind.None, 2, 8, new Ring(-.5f, .018f, .018f), new Ring(-.48f, .026f, .026f),
            new Ring(.34f, .024f, .024f));
        m.On((int)Bone.Chest).Box(new(0, .36f, 0), new(.3f, .15f, .15f), Metal, .02f, jitter: 0);
        foreach (int side in Sides) m.On((int)Bone.Chest, TintKind.Main).Box(new(.14f * side, .36f, 0),
            new(.05f, .17f, .17f), Plate, .012f, jitter: 0);
    }

    public void Loudspeakers()
    {
        using var _ = Sized();
        Box(Bone.Chest, back + new Vector3(0, .03f, 0), new(.3f, .42f, .13f), Dark, .03f);
        foreach (int i in Sides)
            using (m.Place(At(Bone.Chest) + back + new Vector3(0, .03f + i * .1f, -.05f), Rotations.Euler(-90, 0)))
            {
                float size = i < 0 ? 1 : .74f;
                m.Shell(default, (int)Bone.Chest, Plate, TintKind.Main, 2, 12, new Ring(0, .1f * size, .1f * size),
                    new Ring(.035f, .115f * size, .115f * size));
                m.Shell(default, (int)Bone.Chest, Dark, TintKind.None, 2, 12, new Ring(.03f, .095f * size, .095f * size),
                    new Ring(.04f, .09f * size, .09f * size));
                m.Shell(default, (int)Bone.Chest, Glow, TintKind.Glow, 2, 8, new Ring(.04f, .04f * size, .04f * size),
                    new Ring(.05f, .034f * size, .034f * size));
            }
    }

    /// <summary>Three glowing tubes in a rack.</summary>
    public void Flasks()
    {
        using var _ = Sized();
        Box(Bone.Chest, back + new Vector3(0, -.04f, .02f), new(.29f, .16f, .09f), Leather, .02f);
        for (int i = -1; i <= 1; i++)
        {
            var at = back + new Vector3(i * .092f, .02f, -.035f);
            Gear(Bone.Chest, at, Glow, 2, 8, new(-.1f, .026f, .026f), new(-.08f, .038f, .038f), new(.06f, .038f, .038f),
                new(.1f, .016f, .016f));
            Gear(Bone.Chest, at, Metal, 2, 8, new(.09f, .02f, .02f), new(.13f, .02f, .02f));
        }
        Box(Bone.Chest, back + new Vector3(0, .03f, -.045f), new(.3f, .03f, .09f), Dark, .01f);
    }

    /// <summary>Two burning pipes that rise above the shoulders.</summary>
    public void Exhausts()
    {
        using var _ = Sized();
        Box(Bone.Chest, back, new(.27f, .25f, .13f), Dark, .03f);
        foreach (int side in Sides)
            using (m.Place(At(Bone.Chest) + back + new Vector3(.1f * side, 0, -.04f), Rotations.Euler(-24, 0, side * -26)))
            {
                m.Shell(default, (int)Bone.Chest, Metal, TintKind.None, 2, 8, new Ring(-.12f, .04f, .04f), new Ring(-.1f, .055f, .055f),
                    new Ring(.22f, .055f, .055f), new Ring(.32f, .075f, .075f));
                m.Shell(default, (int)Bone.Chest, Glow, TintKind.Glow, 2, 6, new Ring(.31f, .055f, .055f),
                    new Ring(.36f, .03f, .03f), new Ring(.44f, .003f, .003f));
                m.Shell(default, (int)Bone.Chest, Plate, TintKind.Main, 2, 8, new Ring(.02f, .062f, .062f), new Ring(.12f, .062f, .062f));
            }
    }

    public void TowerShield()
    {
        using var _ = Sized();
        Box(Bone.Chest, back + new Vector3(0, .02f, .02f), new(.16f, .2f, .1f), Dark, .02f);
        using var slung = m.Place(At(Bone.Chest) + back + new Vector3(0, -.1f, -.06f), Rotations.Euler(-4, 90));
        m.On((int)Bone.Chest, TintKind.Main).Slab(.05f, .014f, Plate, (-.24f, .34f), (0, .4f), (.24f, .34f), (.25f, -.18f),
            (.14f, -.36f), (0, -.42f), (-.14f, -.36f), (-.25f, -.18f));
        m.On((int)Bone.Chest).Slab(.07f, .01f, Light, (-.035f, .36f), (.035f, .36f), (.035f, .08f), (.2f, .08f), (.2f, .01f), (.035f, .01f),
            (.035f, -.36f), (-.035f, -.36f), (-.035f, .01f), (-.2f, .01f), (-.2f, .08f), (-.035f, .08f));
    }

    /// <summary>A large pack with all kinds of equipment.</summary>
    public void GreatPack()
    {
        using var _ = Sized();
        var middle = back + new Vector3(0, -.01f, -.04f);
        Box(Bone.Chest, middle, new(.36f, .4f, .2f), Leather, .04f);
        Box(Bone.Chest, middle + new Vector3(0, .14f, -.02f), new(.38f, .12f, .22f), Deep, .03f, tint: TintKind.Main);
        foreach (int side in Sides)
        {
            Box(Bone.Chest, middle + new Vector3(.2f * side, -.07f, 0), new(.07f, .2f, .14f), Boot, .02f);
            Box(Bone.Chest, middle + new Vector3(.09f * side, .0f, -.105f), new(.03f, .3f, .02f), Metal, .006f);
        }
        Roll(middle + new Vector3(0, .265f, .01f), .27f, .07f);
    }

    public void JetPack()
    {
        using var _ = Sized();
        Box(Bone.Chest, back, new(.22f, .24f, .12f), Dark, .024f);
        foreach (int side in Sides)
        {
            var at = back + new Vector3(.125f * side, -.02f, -.07f);
            Armour(Bone.Chest, at, 2, 10, new(-.16f, .05f, .05f), new(-.14f, .086f, .086f), new(.12f, .086f, .086f), new(.2f, .05f, .05f),
                new(.24f, .006f, .006f));
            Gear(Bone.Chest, at, Light, 2, 10, new(-.02f, .089f, .089f), new(.03f, .089f, .089f));
            Gear(Bone.Chest, at, Metal, 2, 8, new(-.26f, .08f, .08f), new(-.25f, .085f, .085f), new(-.15f, .045f, .045f));
            Gear(Bone.Chest, at, Glow, 2, 8, new(-.27f, .06f, .06f), new(-.24f, .065f, .065f));
        }
    }
}
