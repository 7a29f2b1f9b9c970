using System.Numerics;
using Engine;
using Engine.Animation;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Characters;

/// <summary>Shoulder armour, with the position and side of each piece.</summary>
sealed partial class CharacterMesh
{
    public void Shoulders(Action<Bone, int, Vector3> make)
    {
        using var _ = Sized();
        foreach (int side in Sides) make(side < 0 ? Bone.LeftArm : Bone.RightArm, side, new(.034f * side, 0, 0));
    }

    public void RoundShoulder(Bone upper, int side, Vector3 offset)
    {
        Armour(upper, offset, 2.6f, 10, new(-.1f, .078f, .086f), new(-.08f, .1f, .108f), new(.015f, .106f, .114f), new(.08f, .082f, .09f),
            new(.108f, .04f, .045f));
        DeepArmour(upper, offset + new Vector3(0, -.095f, 0), 2.6f, 10, new(-.03f, .08f, .086f), new(.01f, .092f, .1f));
    }

    /// <summary>Three overlapping plates.</summary>
    public void LayeredShoulder(Bone upper, int side, Vector3 offset)
    {
        for (int i = 0; i < 3; i++)
            if (i == 1)
                DeepArmour(upper, offset + new Vector3(.006f * side, .05f - i * .062f, 0), 3, 8, new(-.05f, .1f, .115f),
                    new(0, .092f, .108f), new(.036f, .06f, .075f));
            else Armour(upper, offset + new Vector3(.006f * side, .05f - i * .062f, 0), 3, 8,
                new(-.05f, .106f - .008f * i, .12f - .008f * i), new(0, .096f, .11f), new(.04f, .06f, .075f));
    }

    public void SlimShoulder(Bone upper, int side, Vector3 offset) =>
        Armour(upper, offset, 2.7f, 8, new(-.075f, .072f, .08f), new(-.055f, .086f, .094f), new(.02f, .088f, .096f),
            new(.07f, .066f, .074f), new(.09f, .035f, .04f));

    public void SpikedShoulder(Bone upper, int side, Vector3 offset)
    {
        Armour(upper, offset, 2.6f, 10, new(-.11f, .09f, .1f), new(-.09f, .118f, .128f), new(.02f, .126f, .138f), new(.09f, .096f, .108f),
            new(.122f, .05f, .06f));
        foreach (int z in Sides)
            using (m.Place(At(upper) + offset + new Vector3(.07f * side, .075f, z * .055f), Rotations.Euler(0, 0, side * -43)))
                m.Shell(default, (int)upper, Light, TintKind.None, 2, 6, new Ring(-.02f, .034f, .034f), new Ring(.13f, .002f, .002f));
    }

    /// <summary>A plate that sticks out to the side.</summary>
    public void WingedShoulder(Bone upper, int side, Vector3 offset)
    {
        Armour(upper, offset, 2.8f, 8, new(-.075f, .076f, .086f), new(-.055f, .09f, .1f), new(.03f, .09f, .1f), new(.08f, .06f, .07f));
        using (m.Place(At(upper) + offset, Rotations.Euler(0, 90)))
            m.On((int)upper, TintKind.Main).Slab(.17f, .016f, Deep,
                Mirrored(side, (-.02f, .07f), (.02f, .115f), (.13f, .17f), (.17f, .14f), (.11f, .03f), (.05f, .03f)));
    }

    /// <summary>Blocks the size of a head.</summary>
    public void HeavyShoulder(Bone upper, int side, Vector3 offset)
    {
        Armour(upper, offset + new Vector3(.022f * side, .012f, 0), 4, 8, new(-.12f, .11f, .12f), new(-.1f, .135f, .148f),
            new(.06f, .135f, .148f),
            new(.1f, .1f, .11f), new(.11f, .07f, .08f));
        Gear(upper, offset + new Vector3(.022f * side, .012f, 0), Light, 4, 8, new(-.075f, .138f, .151f), new(-.07f, .144f, .157f),
            new(-.04f, .144f, .157f), new(-.035f, .138f, .151f));
    }

    static (float, float)[] Mirrored(int side, params ReadOnlySpan<(float Ahead, float Up)> outline)
    {
        var mirrored = new (float, float)[outline.Length];
        for (int i = 0; i < outline.Length; i++) mirrored[i] = (outline[i].Ahead * side, outline[i].Up);
        return mirrored;
    }
}
