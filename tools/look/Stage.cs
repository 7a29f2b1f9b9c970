using System.Numerics;
using Engine;
using Engine.Animation;
using Engine.Desktop;
using Engine.Desktop.Rendering;
using Engine.Drawing;
using Game;
using Game.Core.Tables;
using Game.Guns;

namespace Look;

/// <summary>An empty floor under the sky, on which models stand to be drawn.</summary>
sealed class Stage : IDisposable
{
    const float Frame = .01f;

    static readonly Vector3[] colours =
        [new(.16f, .42f, .95f), new(.93f, .38f, .14f), new(.2f, .68f, .36f), new(.72f, .24f, .62f), new(.95f, .7f, .16f), new(.14f, .66f, .72f)];

    readonly World world = new();
    readonly DesktopWindow window = new("look", 1600, 900);
    readonly Renderer renderer;
    readonly SceneObject eye;

    public Stage()
    {
        renderer = new Renderer(window, QualityLevel.High);
        using var visit = world.Enter();
        var floor = new MeshBuilder();
        floor.Of(Surface.Slabs).Box(new(0, -.5f, 0), new(80, 1, 80), Colour.Hex(0xbda383), .02f);
        world.Add("floor").Attach(new MeshView(floor.Build()) { Static = true });
        eye = world.Add("eye");
        eye.Attach(new Camera());
    }

    public void Run(float seconds)
    {
        for (float t = 0; t < seconds; t += Frame) world.Step(Frame);
    }

    public void Weapon(int id, Vector3 at)
    {
        using var visit = world.Enter();
        var weapon = world.Add("weapon");
        weapon.SetPose(at, Turn.Euler(-14, 120));
        weapon.Attach(new GunBody()).Show(GunLook.Of(id));
    }

    public (BodyAnimator Animator, HumanoidPose Pose, GunBody Gun) Fighter(int model, int weapon, Vector3 at, float yaw)
    {
        using var visit = world.Enter();
        var fighter = world.Add("fighter");
        fighter.SetPose(at, Turn.Yaw(yaw));
        var kind = WeaponUpgradeDataHolder.Instance.GetWeaponUpgradeDataOf(weapon).Kind;
        var animator = fighter.Attach(new BodyAnimator(GunDescription.Of(kind).Body));
        var pose = fighter.Attach(new HumanoidPose(animator));
        pose.Skin = fighter.Attach(new SkinView(PlayerFactory.BodyOf(model), Humanoid.Bones) { Tint = colours[model - 1] });
        var gun = pose.Hang(Bone.Weapon, new SceneObject("gun")).Attach(new GunBody());
        gun.Show(GunLook.Of(weapon));
        pose.Hands.Handling = gun.Look.Handling;
        return (animator, pose, gun);
    }

    /// <summary>A fighter who has stopped at a share of a motion; "Shot" stands for a shot or a blow.</summary>
    public void Moment(int weapon, string trigger, float share, Vector3 at)
    {
        var (animator, pose, gun) = Fighter(1, weapon, at, 140);
        Run(.3f);
        using (world.Enter()) if (trigger == "Shot") animator.NotifyShot(1); else animator.SetTrigger(trigger);
        for (int i = 0; i < 400 && animator.Progress < share && animator.Motion != Motion.Ready; i++) world.Step(Frame);
        animator.Speed = 0;
        Run(.1f);
        using (world.Enter()) gun.Move(new(animator.Motion, animator.Progress, pose.Hands.Now, 1, 0));
    }

    public void Save(string file, Vector3 from, Vector3 to, float fieldOfView)
    {
        using (world.Enter())
        {
            eye.Position = from;
            eye.LookAt(to);
            eye.Find<Camera>()!.FieldOfView = fieldOfView;
        }
        world.Step(Frame);
        renderer.Draw(world);
        renderer.SavePicture(file);
        Console.WriteLine(file);
    }

    public void Dispose() => window.Dispose();
}
