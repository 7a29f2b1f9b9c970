using Engine;
using Engine.Animation;

namespace Content.Weapons;

/// <summary>Melee weapons and the shield.</summary>
static partial class Grips
{
    /// <summary>In the right hand, with the left one in front of the chest.</summary>
    public static ItemGrip Knife() =>
        Make(At(0, 0, 0, Rotations.Euler(-60, 0)), At(-.56f, -.2f, 0, Rotations.Euler(-100, 30)), new(.1f, -.02f, .14f),
        (Motion.Swing, new(
            Key(.16f, new(-30, 62, -50), new(.28f, .2f, -.1f), body: new(-4, 34, 0)),
            Key(.36f, new(12, -40, -80), new(-.3f, -.02f, .5f), body: new(10, -36, 0)),
            Key(.56f, new(20, -76, -80), new(-.5f, -.1f, .2f), body: new(8, -40, 0)))), (Motion.SwingBack, new(
            Key(.16f, new(0, -70, 80), new(-.42f, .08f, .1f), body: new(2, -36, 0)),
            Key(.36f, new(6, 30, 84), new(.1f, .02f, .56f), body: new(10, 24, 0)),
            Key(.58f, new(10, 70, 70), new(.3f, 0, .2f), body: new(6, 34, 0))))) with { Tilt = new(-38, -34, -20) };

    /// <summary>Reverse grip: stabs from above and cuts along the forearm.</summary>
    public static ItemGrip KnifeReversed() => Make(At(0, 0, 0, Rotations.Euler(120, 0)), At(-.5f, -.1f, .1f, Rotations.Euler(-100, 30)),
        new(.1f, .04f, .16f),
        (Motion.Swing, new(
            Key(.2f, new(-40, 10, 0), new(.06f, .34f, -.1f), body: new(-10, 20, 0)),
            Key(.4f, new(30, -10, 0), new(-.12f, -.1f, .46f), body: new(16, -24, 0)),
            Key(.58f, new(44, -16, 0), new(-.16f, -.28f, .3f), body: new(18, -28, 0)))), (Motion.SwingBack, new(
            Key(.18f, new(0, -60, 30), new(-.36f, .04f, .1f), body: new(2, -34, 0)),
            Key(.38f, new(0, 40, 30), new(.12f, .04f, .5f), body: new(8, 26, 0)),
            Key(.58f, new(0, 80, 30), new(.3f, .02f, .2f), body: new(4, 34, 0))))) with { Tilt = new(-16, -66, 30) };

    /// <summary>Two hands on a long handle, swung down over the right shoulder.</summary>
    public static ItemGrip Club(float apart)
    {
        Pose right = At(0, 0, 0, Rotations.Euler(-70, 0)), left = At(0, 0, apart, Rotations.Euler(-70, 0));
        return Make(right, left, new(-.02f, -.22f, -.02f), (Motion.Swing, new(
            Key(.26f, new(-44, 74, -20), new(.16f, .44f, -.26f), body: new(-10, 46, 0)),
            Key(.34f, new(-48, 78, -20), new(.18f, .46f, -.28f), body: new(-12, 50, 0)),
            Key(.5f, new(44, -20, -60), new(-.12f, .12f, .34f), body: new(20, -30, 0)),
            Key(.66f, new(60, -70, -70), new(-.3f, -.12f, .16f), body: new(18, -48, 0)))), (Motion.SwingBack, new(
            Key(.28f, new(10, -84, 60), new(-.36f, .2f, .02f), body: new(-4, -52, 0)),
            Key(.5f, new(20, 26, 84), new(.08f, .14f, .36f), body: new(12, 30, 0)),
            Key(.68f, new(10, 80, 60), new(.26f, .1f, .1f), body: new(8, 50, 0))))) with { Tilt = new(-48, -24, -14) };
    }

    public static readonly Pose ShieldArm = At(-.62f, -.34f, .1f, Rotations.Euler(-90, 0));

    /// <summary>A pistol in the right hand, and a shield on the left arm that can be raised in front of the body.</summary>
    public static ItemGrip Shield()
    {
        var guard = Key(0, default, new(.06f, -.1f, -.3f), At(-.3f, -.02f, .4f, Rotations.Euler(-90, 8)), body: new(8, 14, 0));
        return Make(trigger, ShieldArm, new(.02f, .03f, .26f), (Motion.Reload, oneHanded),
            (Motion.Guard, new(guard, guard with { Time = 1 })));
    }
}
