using System.Numerics;
using Engine.Animation;
using Engine.Drawing;

namespace Content.Fighters;

/// <summary>
/// The six fighters: one body in light armour, with a helmet, a pack and shoulders of their own, so that each is known by
/// his outline. Plates take the wearer's colour. Measures in metres, as the proportions were drawn.
/// </summary>
static class FighterMesh
{
    static readonly uint
        Suit = Colour.Hex(0x39465c), Dark = Colour.Hex(0x262d3b), Plate = Colour.Hex(0xe9e4d8), Face = Colour.Hex(0x1d2430),
        Metal = Colour.Hex(0x8b96a8), Glow = Colour.Hex(0x8ff4ff), Boot = Colour.Hex(0x4a3f3a), Leather = Colour.Hex(0x6b4a33);

    public static void Offer()
    {
        for (int i = 1; i <= 6; i++) { int model = i; Engine.Resources.Offer("Fighter/" + i, () => Build(model)); }
    }

    static Mesh Build(int model)
    {
        var m = new MeshBuilder(model);
        using var _ = m.Place(Matrix4x4.CreateScale(Humanoid.Size));
        Torso(m);
        Helmet(m, model);
        Pack(m, model);
        foreach (int side in (ReadOnlySpan<int>)[-1, 1]) { Arm(m, side, model); Leg(m, side); }
        return m.Build(skinned: true);
    }

    static Vector3 At(Bone bone) => Humanoid.Rest(bone) / Humanoid.Size;

    static void Part(MeshBuilder m, Bone bone, Vector3 off, uint colour, TintKind tint, float square, params ReadOnlySpan<Ring> rings) =>
        m.Limb(At(bone) + off, (int)bone, (int)bone, colour, tint, square, rings);

    static void Cloth(MeshBuilder m, Bone bone, Bone second, float square, params ReadOnlySpan<Ring> rings) =>
        m.Limb(At(bone), (int)bone, (int)second, Suit, TintKind.None, square, rings);

    static void Torso(MeshBuilder m)
    {
        Cloth(m, Bone.Hips, Bone.Spine, 2.6f, new(-.11f, .06f, .05f), new(-.09f, .145f, .11f), new(0, .165f, .125f), new(.08f, .15f, .115f, 0, .8f), new(.16f, .135f, .1f, 0, .2f));
        Part(m, Bone.Hips, default, Dark, TintKind.None, 3, new(.015f, .16f, .12f), new(.025f, .178f, .138f), new(.075f, .175f, .135f), new(.085f, .155f, .115f));
        Part(m, Bone.Hips, new(0, .05f, .135f), Metal, TintKind.None, 3, new(-.03f, .03f, .01f), new(-.02f, .045f, .02f), new(.02f, .045f, .02f), new(.03f, .03f, .01f));
        Cloth(m, Bone.Spine, Bone.Chest, 2.6f, new(0, .135f, .1f), new(.1f, .155f, .115f, 0, .6f), new(.2f, .19f, .125f, 0, 0));
        Part(m, Bone.Chest, default, Plate, TintKind.Main, 3.2f, new(-.07f, .13f, .09f, .01f), new(-.05f, .17f, .135f, .012f), new(.05f, .215f, .165f, .015f),
            new(.15f, .215f, .155f, .005f), new(.205f, .165f, .12f), new(.22f, .12f, .09f));
        Part(m, Bone.Chest, new(0, .21f, 0), Dark, TintKind.None, 2, new(0, .1f, .09f), new(.05f, .085f, .08f));
        Part(m, Bone.Chest, new(0, .06f, .165f), Plate, TintKind.None, 3, new(-.055f, .05f, .01f), new(-.045f, .07f, .022f), new(.045f, .09f, .026f), new(.06f, .075f, .01f));
        Part(m, Bone.Chest, new(0, .065f, .186f), Glow, TintKind.Glow, 2, new(-.022f, .012f, .006f), new(-.012f, .022f, .01f), new(.012f, .022f, .01f), new(.022f, .012f, .006f));
    }

    static void Helmet(MeshBuilder m, int model)
    {
        // A big helmet with a glowing visor reads well from every camera.
        float wide = model is 2 or 5 ? 1.08f : 1, square = model is 3 or 6 ? 3.6f : 2.5f;
        Part(m, Bone.Head, default, Plate, TintKind.Main, square, new(-.02f, .08f, .085f, -.005f), new(0, .125f * wide, .135f), new(.07f, .158f * wide, .175f),
            new(.16f, .162f * wide, .18f, -.005f), new(.235f, .14f * wide, .155f, -.01f), new(.285f, .09f, .1f, -.015f), new(.302f, .03f, .035f, -.015f));
        float visor = model is 4 or 6 ? 1.5f : 1;
        Part(m, Bone.Head, new(0, .115f, .075f), Face, TintKind.None, 2.8f, new(-.068f, .1f, .07f), new(-.055f, .132f, .1f), new(.05f, .138f, .106f), new(.068f, .11f, .075f));
        if (model == 3)                                           // two round eyes instead of a band
            foreach (int side in (ReadOnlySpan<int>)[-1, 1])
                Part(m, Bone.Head, new(.062f * side, .125f, .172f), Glow, TintKind.Glow, 2, new(-.034f, .02f, .012f), new(-.02f, .038f, .022f), new(.02f, .038f, .022f), new(.034f, .02f, .012f));
        else
            Part(m, Bone.Head, new(0, .125f, .093f), Glow, TintKind.Glow, 2.6f, new(-.03f * visor, .08f, .07f), new(-.022f * visor, .108f, .093f),
                new(.022f * visor, .112f, .095f), new(.03f * visor, .085f, .07f));
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            Part(m, Bone.Head, new(.158f * wide * side, .1f, -.01f), Dark, TintKind.None, 2.2f, new(-.05f, .012f, .03f), new(-.035f, .024f, .052f), new(.035f, .024f, .052f), new(.05f, .012f, .03f));
        switch (model)
        {
            case 1:                                                // a low crest
                Part(m, Bone.Head, new(0, .19f, -.01f), Plate, TintKind.None, 3, new(-.02f, .022f, .17f), new(.05f, .026f, .175f), new(.125f, .022f, .09f));
                break;
            case 2:                                                // a broad brim
                Part(m, Bone.Head, new(0, .18f, .02f), Dark, TintKind.None, 2.4f, new(-.012f, .2f, .235f), new(0, .215f, .25f), new(.016f, .2f, .235f), new(.024f, .15f, .17f));
                break;
            case 3:                                                // an aerial
                Part(m, Bone.Head, new(.14f, .2f, -.06f), Metal, TintKind.None, 2, new(-.05f, .02f, .02f), new(.02f, .016f, .016f), new(.24f, .006f, .006f), new(.25f, .014f, .014f), new(.275f, .004f, .004f));
                break;
            case 4:                                                // a hood
                Part(m, Bone.Head, new(0, .06f, -.04f), Dark, TintKind.None, 2.2f, new(-.1f, .15f, .15f), new(0, .19f, .185f), new(.14f, .196f, .19f, -.01f), new(.25f, .13f, .15f, -.03f), new(.3f, .04f, .07f, -.06f));
                break;
            case 5:                                                // horns
                foreach (int side in (ReadOnlySpan<int>)[-1, 1])
                    Part(m, Bone.Head, new(.12f * side, .2f, .03f), Metal, TintKind.None, 2, new(-.03f, .045f, .045f), new(.05f, .036f, .036f, .01f), new(.13f, .02f, .02f, .035f), new(.19f, .004f, .004f, .07f));
                break;
            default:                                               // a high comb from front to back
                Part(m, Bone.Head, new(0, .24f, -.02f), Glow, TintKind.Glow, 3, new(-.03f, .016f, .15f), new(.05f, .02f, .17f), new(.13f, .012f, .1f, -.05f));
                break;
        }
    }

    static void Pack(MeshBuilder m, int model)
    {
        var back = new Vector3(0, .03f, -.185f);
        if (model is 2 or 4)                                      // a bedroll and straps
        {
            Part(m, Bone.Chest, back, Leather, TintKind.None, 3.4f, new(-.15f, .1f, .05f), new(-.12f, .13f, .08f), new(.06f, .13f, .08f), new(.09f, .1f, .05f));
            using (m.Place(Matrix4x4.CreateRotationZ(MathF.PI / 2) * Matrix4x4.CreateTranslation(At(Bone.Chest) + back + new Vector3(0, .13f, 0))))
                m.Limb(default, (int)Bone.Chest, (int)Bone.Chest, Suit, TintKind.None, 2, new(-.17f, .03f, .03f), new(-.155f, .055f, .055f), new(.155f, .055f, .055f), new(.17f, .03f, .03f));
            return;
        }
        Part(m, Bone.Chest, back, Dark, TintKind.None, 3.4f, new(-.13f, .09f, .04f), new(-.11f, .12f, .065f), new(.1f, .125f, .07f), new(.13f, .1f, .045f));
        float tall = model is 3 or 6 ? 1.5f : 1;
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            Part(m, Bone.Chest, new(.065f * side, .02f, -.255f), model == 5 ? Glow : Metal, model == 5 ? TintKind.Glow : TintKind.None, 2,
                new(-.1f, .02f, .02f), new(-.085f, .035f, .035f), new(.085f * tall, .035f, .035f), new(.1f * tall, .02f, .02f));
    }

    static void Arm(MeshBuilder m, int side, int model)
    {
        var upper = side < 0 ? Bone.LeftArm : Bone.RightArm;
        Cloth(m, upper, Bone.Chest, 2.2f, new(.06f, .04f, .04f, 0, .6f), new(.03f, .066f, .066f, 0, .8f), new(-.1f, .06f, .06f), new(-.2f, .053f, .053f));
        Cloth(m, upper, upper + 1, 2.2f, new(-.19f, .053f, .053f), new(-.25f, .054f, .054f, 0, .5f), new(-.31f, .05f, .05f, 0, 0));
        float big = model switch { 2 or 5 => 1.25f, 4 => .85f, _ => 1 };
        Part(m, upper, new(.03f * side, 0, 0), Plate, TintKind.Main, model == 3 ? 4 : 2.8f, new(.105f * big, .04f, .04f), new(.085f * big, .085f * big, .09f * big),
            new(0, .1f * big, .108f * big), new(-.085f * big, .092f * big, .1f * big), new(-.1f * big, .07f, .08f));
        Part(m, upper + 1, default, Plate, TintKind.None, 2.8f, new(-.05f, .05f, .05f), new(-.065f, .066f, .066f), new(-.19f, .06f, .06f), new(-.215f, .045f, .045f));
        Part(m, upper + 2, default, Dark, TintKind.None, 3, new(.03f, .04f, .04f), new(.015f, .047f, .05f), new(-.07f, .044f, .055f, .005f), new(-.115f, .036f, .046f, .01f), new(-.13f, .02f, .03f, .01f));
    }

    static void Leg(MeshBuilder m, int side)
    {
        var thigh = side < 0 ? Bone.LeftThigh : Bone.RightThigh;
        Cloth(m, thigh, Bone.Hips, 2.3f, new(.05f, .07f, .08f, 0, .4f), new(0, .1f, .11f, 0, .8f), new(-.12f, .095f, .105f), new(-.3f, .074f, .08f));
        Cloth(m, thigh, thigh + 1, 2.3f, new(-.29f, .074f, .08f), new(-.4f, .068f, .074f, .004f, .5f), new(-.5f, .064f, .07f, 0, 0));
        Part(m, thigh, new(.035f * side, -.16f, .02f), Plate, TintKind.Main, 3, new(.09f, .05f, .06f), new(.075f, .078f, .092f), new(-.065f, .07f, .084f), new(-.08f, .045f, .055f));
        Part(m, thigh + 1, new(0, 0, .05f), Dark, TintKind.None, 3, new(.05f, .03f, .02f), new(.035f, .055f, .042f), new(-.04f, .05f, .04f), new(-.055f, .03f, .02f));
        Part(m, thigh + 1, default, Plate, TintKind.None, 2.8f, new(-.08f, .066f, .072f, .005f), new(-.1f, .084f, .092f, .005f), new(-.22f, .08f, .088f), new(-.29f, .062f, .07f));
        m.Limb(At(thigh + 1), (int)thigh + 1, (int)thigh + 2, Boot, TintKind.None, 2.6f, new Ring(-.26f, .07f, .076f), new Ring(-.4f, .073f, .082f, 0, .4f));
        Part(m, thigh + 2, default, Boot, TintKind.None, 3.2f, new(.03f, .07f, .08f), new(-.01f, .08f, .13f, .04f), new(-.06f, .085f, .165f, .055f), new(-.075f, .088f, .17f, .055f));
        Part(m, thigh + 2, default, Dark, TintKind.None, 3.4f, new(-.07f, .09f, .172f, .055f), new(-.095f, .088f, .168f, .055f));
    }
}
