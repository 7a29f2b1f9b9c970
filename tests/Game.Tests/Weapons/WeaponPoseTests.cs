using System.Numerics;
using Content;
using Engine;
using Engine.Animation;
using Engine.Drawing;
using Game.Core.Tables;
using Game.Menu;
using Game.Weapons.Guns;

namespace Tests;

/// <summary>Poses and line of sight with every weapon of the table.</summary>
public sealed class WeaponPoseTests : GameTest
{
    static WeaponPoseTests() => GameContent.Register();

    public static TheoryData<int> Weapons => [.. WeaponTable.Instance.All.Select(w => w.WeaponId)];

    [Theory]
    [MemberData(nameof(Weapons))]
    public void Hands_stay_on_the_weapon_in_all_animations(int id)
    {
        var look = Resources.Load<GunLook>("Gun/" + id);
        Assert.NotNull(look);
        var body = new SceneObject("body");
        var animator = body.Attach(new BodyAnimator());
        var pose = body.Attach(new HumanoidPose(animator));
        pose.Hands.Grip = look.Grip;
        World.Add(body);
        World.Run(.5f);
        Assert.InRange(Miss(pose, Bone.RightArm), 0, .03f);
        if (look.Grip is { IsOneHanded: false, LeftAtSide: null }) Assert.InRange(Miss(pose, Bone.LeftArm), 0, .12f);
        foreach (var motion in Enum.GetValues<Motion>())
        {
            animator.Play(motion, 1.5f);
            for (int i = 0; i < 100; i++)
            {
                World.Step(.02f);
                Assert.True(Miss(pose, Bone.RightArm) < .4f,
                    $"{motion}: the right hand lets go by {Miss(pose, Bone.RightArm):0.00} after {i} steps");
                foreach (var part in look.Parts)
                    if (part.Motion(new(animator.Motion, animator.Progress, pose.HandsOnItem, 3, 40)) is { } at)
                        Assert.True(at.Position.Length() < 2.5f, $"{motion}: a part flies off to {at.Position}");
            }
        }
    }

    [Theory]
    [MemberData(nameof(Weapons))]
    public void Weapons_are_held_beside_the_head_and_not_in_it(int id)
    {
        const float radius = .25f;
        var look = GunLook.Of(id);
        var body = new SceneObject("body");
        var pose = body.Attach(new HumanoidPose(body.Attach(new BodyAnimator())));
        pose.Hands.Grip = look.Grip;
        World.Add(body);
        foreach (float pitch in (ReadOnlySpan<float>)[-30, 0, 30])
        {
            pose.Pitch = pitch;
            World.Run(.5f);
            var head = pose.RotationOf(Bone.Head);
            var middle = pose.PositionOf(Bone.Head) + Vector3.Transform(new(0, .2f, 0), head);
            var toWeapon = Quaternion.Conjugate(pose.RotationOf(Bone.Weapon));
            var from = Vector3.Transform(middle - pose.PositionOf(Bone.Weapon), toWeapon);
            for (int yaw = 0; yaw < 360; yaw += 15)
                for (int down = 0; down <= 60; down += 15)
                {
                    var way = Vector3.Transform((head * Rotations.Euler(down, yaw)).Forward() * radius, toWeapon);
                    Assert.False(Meets(look.Body, from, way, reach: 1), $"in the head at pitch {pitch}");
                }
        }
    }

    /// <summary>The elbow would leap to the other side of the arm if the hand passed through the shoulder.</summary>
    [Theory]
    [MemberData(nameof(Weapons))]
    public void Throws_move_the_arm_without_a_leap(int id)
    {
        var body = new SceneObject("body");
        var animator = body.Attach(new BodyAnimator());
        var pose = body.Attach(new HumanoidPose(animator));
        pose.Hands.Grip = GunLook.Of(id).Grip;
        World.Add(body);
        World.Run(.5f);
        animator.Play(Motion.Throw, .8f);
        for (var last = pose.PositionOf(Bone.LeftForearm); animator.Motion == Motion.Throw; last = pose.PositionOf(Bone.LeftForearm))
        {
            World.Step(1 / 60f);
            Assert.InRange(Vector3.Distance(last, pose.PositionOf(Bone.LeftForearm)), 0, .3f);
        }
    }

    [Fact]
    public void Fighters_in_the_menu_show_the_front_of_a_shield()
    {
        const int shield = 40;
        var fighter = World.Add(new SceneObject("fighter")).Attach(new StandingFighter(new(1, 1), shield));
        World.Run(.5f);
        var front = fighter.Find<HumanoidPose>()!.RotationOf(Bone.LeftHand) * Rotations.Euler(90, 0);
        Assert.InRange(front.Forward().Z, .5f, 1);
    }

    /// <summary>Checks the central two degrees of the view with a grid of rays.</summary>
    [Theory]
    [MemberData(nameof(Weapons))]
    public void The_line_of_sight_is_clear_while_aiming(int id)
    {
        const int rays = 9;
        var look = GunLook.Of(id);
        if (look.ScopeFieldOfView is not null || look.Muzzles[0] == default) return;
        var eye = Vector3.Transform(new(look.SightOffset, look.SightHeight, -.72f), Rotations.Euler(0, 0, -look.AimRoll));
        Mesh[] meshes = [look.Body, .. look.Parts.Select(static part => part.Mesh)];
        int hidden = 0;
        for (int x = 0; x < rays; x++)
            for (int y = 0; y < rays; y++)
            {
                var way = Vector3.Transform(Vector3.UnitZ, Rotations.Euler((float)y / (rays - 1) * 2 - 1, (float)x / (rays - 1) * 2 - 1));
                if (meshes.Any(mesh => Meets(mesh, eye, way))) hidden++;
            }
        Assert.InRange(hidden / (float)(rays * rays), 0, .15f);
    }

    internal static bool Meets(Mesh mesh, Vector3 from, Vector3 way, float reach = float.MaxValue)
    {
        for (int i = 0; i < mesh.Indices.Length; i += 3)
        {
            Vector3 a = mesh.Vertices[mesh.Indices[i]].Position, b = mesh.Vertices[mesh.Indices[i + 1]].Position - a;
            Vector3 c = mesh.Vertices[mesh.Indices[i + 2]].Position - a, across = Vector3.Cross(way, c);
            float size = Vector3.Dot(b, across);
            if (MathF.Abs(size) < 1e-9f) continue;
            var off = from - a;
            var side = Vector3.Cross(off, b);
            float u = Vector3.Dot(off, across) / size, v = Vector3.Dot(way, side) / size;
            if (u >= 0 && v >= 0 && u + v <= 1 && Vector3.Dot(c, side) / size is var t && t > 0 && t < reach) return true;
        }
        return false;
    }

    /// <summary>Distance from a hand to its grip.</summary>
    static float Miss(HumanoidPose pose, Bone arm)
    {
        var hand = arm == Bone.RightArm ? pose.Hands.Pose.Right : pose.Hands.Pose.Left;
        var wanted = pose.PositionOf(Bone.Weapon) + Vector3.Transform(hand.Position, pose.RotationOf(Bone.Weapon));
        return Vector3.Distance(wanted, pose.PositionOf(arm + 2) + Vector3.Transform(Humanoid.Palm(arm), pose.RotationOf(arm + 2)));
    }
}
