using System.Numerics;
using Content;
using Engine;
using Engine.Animation;
using Game.Core.Tables;
using Game.Guns;

namespace Tests;

/// <summary>Every weapon of the table, held and worked by a body.</summary>
public sealed class WeaponLookTests : GameTest
{
    static WeaponLookTests() => GameContent.Offer();

    public static TheoryData<int> Weapons => [.. WeaponUpgradeDataHolder.Instance.All.Select(w => w.WeaponId)];

    [Theory]
    [MemberData(nameof(Weapons))]
    public void Hands_are_on_it_whatever_they_do(int id)
    {
        var look = Resources.Load<GunLook>("Gun/" + id);
        Assert.NotNull(look);
        var set = GunDescription.Of(WeaponUpgradeDataHolder.Instance.GetWeaponUpgradeDataOf(id).Kind).Body;
        var body = new SceneObject("body");
        var animator = body.Attach(new BodyAnimator(set));
        var pose = body.Attach(new HumanoidPose(animator));
        pose.Hands.Handling = look.Handling;
        World.Add(body);
        World.Run(.5f);
        Assert.InRange(Miss(pose, Bone.RightArm), 0, .03f);
        Assert.InRange(Miss(pose, Bone.LeftArm), 0, .12f);
        foreach (string trigger in (ReadOnlySpan<string>)["Reload", "ReloadOnce", "hit1", "hit2", "Shield", "GT"])
        {
            animator.SetTrigger(trigger);
            for (int i = 0; i < 100; i++)
            {
                World.Step(.02f);
                Assert.True(Miss(pose, Bone.RightArm) < .4f,
                    $"{trigger}: the right hand lets go by {Miss(pose, Bone.RightArm):0.00} after {i} steps");
                foreach (var part in look.Parts)
                    if (part.Motion(new(animator.Motion, animator.Progress, pose.Hands.Now, 3, 40)) is { } at)
                        Assert.True(at.Position.Length() < 2.5f, $"{trigger}: a part flies off to {at.Position}");
            }
        }
    }

    /// <summary>How far a fist is from what it should hold.</summary>
    static float Miss(HumanoidPose pose, Bone arm)
    {
        var hand = arm == Bone.RightArm ? pose.Hands.Now.Right : pose.Hands.Now.Left;
        var wanted = pose.PlaceOf(Bone.Weapon) + Vector3.Transform(hand.Position, pose.TurnOf(Bone.Weapon));
        return Vector3.Distance(wanted, pose.PlaceOf(arm + 2) + Vector3.Transform(Humanoid.Palm(arm), pose.TurnOf(arm + 2)));
    }
}
