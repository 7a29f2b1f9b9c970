using System.Numerics;
using Engine.Animation;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Characters;

/// <summary>Hanging cloth that bends with the body.</summary>
sealed partial class CharacterMesh
{
    public void Cloak()
    {
        using var _ = Sized();
        var at = At(Bone.Chest) + new Vector3(0, 0, -.16f);
        m.Limb(at, (int)Bone.Chest, (int)Bone.Hips, Plate, TintKind.Main, 3, new Ring(.2f, .16f, .04f, .05f),
            new Ring(.12f, .25f, .045f, .01f),
            new Ring(-.12f, .26f, .035f, -.01f, .5f), new Ring(-.34f, .29f, .03f, -.03f, 0), new Ring(-.64f, .33f, .028f, -.07f, 0),
            new Ring(-.74f, .32f, .026f, -.085f, 0));
        m.Limb(at, (int)Bone.Chest, (int)Bone.Hips, Deep, TintKind.Main, 3, new Ring(-.6f, .336f, .034f, -.066f, 0),
            new Ring(-.66f, .334f, .033f, -.073f, 0));
        // Over the shoulders, held by a clasp.
        Gear(Bone.Chest, new(0, .16f, -.02f), Suit, 2.5f, 12, new(-.06f, .27f, .2f), new(.02f, .24f, .18f), new(.08f, .13f, .12f));
        Box(Bone.Chest, new(0, .15f, .18f), new(.07f, .07f, .03f), Plate, .01f, roll: 45, tint: TintKind.Main);
    }

    /// <summary>Two coat tails that swing behind the legs. They end at the knees, above the ground when kneeling.</summary>
    public void CoatTails()
    {
        using var _ = Sized();
        foreach (int side in Sides)
        {
            var thigh = side < 0 ? Bone.LeftThigh : Bone.RightThigh;
            m.Limb(At(Bone.Hips) + new Vector3(side * .11f, 0, -.06f), (int)Bone.Hips, (int)thigh, Plate, TintKind.Main, 3,
                new Ring(.1f, .09f, .1f), new Ring(-.08f, .125f, .12f, -.01f, .8f), new Ring(-.27f, .15f, .12f, -.04f, .35f),
                new Ring(-.41f, .16f, .11f, -.065f, .2f));
            m.Limb(At(Bone.Hips) + new Vector3(side * .11f, 0, -.06f), (int)Bone.Hips, (int)thigh, Deep, TintKind.Main, 3,
                new Ring(-.39f, .165f, .115f, -.062f, .2f), new Ring(-.44f, .166f, .114f, -.068f, .2f));
        }
    }

    /// <summary>Armour plates hanging from the belt.</summary>
    public void BattleSkirt()
    {
        using var _ = Sized();
        foreach (int side in Sides)
        {
            DeepArmour(Bone.Hips, new(side * .175f, -.06f, 0), 4, 6, new(-.16f, .03f, .09f), new(-.14f, .045f, .115f),
                new(.08f, .03f, .09f));
            Armour(Bone.Hips, new(side * .09f, -.06f, -.13f), 4, 6, new(-.15f, .07f, .03f, -.02f), new(.08f, .07f, .02f));
        }
        Armour(Bone.Hips, new(0, -.06f, .15f), 4, 6, new(-.19f, .03f, .014f, .01f), new(-.15f, .065f, .022f, .01f), new(.07f, .06f, .016f));
    }
}
