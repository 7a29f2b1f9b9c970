using System.Diagnostics;
using System.Numerics;
using Content;
using Engine;
using Engine.Animation;
using Engine.Desktop;
using Engine.Desktop.Rendering;
using Engine.Drawing;
using Game.Match;

var sw = Stopwatch.StartNew();
GameContent.Offer();
var world = new World();
using var window = new DesktopWindow("Zantorix", 1280, 720);
var renderer = new Renderer(window, Enum.Parse<QualityLevel>(args[0]));
SceneObject eye;
var f = new List<SceneObject>();
using (world.Enter())
{
    var plan = Resources.Load<ArenaPlan>("RuinKorrid")!;
    world.Add(plan.Scenery());
    world.Drawing.Air = plan.Air;
    eye = world.Add("eye");
    eye.Attach(new Camera());
    for (int i = 0; i < 6; i++)
    {
        var o = new SceneObject("f" + i) { LocalPosition = new(-15 + i * 3f, 0, -19), LocalRotation = Turn.Yaw(180 + (i - 3) * 8) };
        var an = o.Attach(new BodyAnimator(AnimationSet.Gun));
        var skin = o.Attach(new SkinView(Content.Fighters.FighterMesh.Build(i + 1), 17) { Tint = i % 2 == 0 ? new(.10f, .36f, .95f) : new(.95f, .11f, .07f) });
        var pose = o.Attach(new HumanoidPose(an) { Skin = skin });
        var g = i == 5 ? Content.Weapons.GunModels.Pistol() : Content.Weapons.GunModels.Rifle(i);
        pose.Grip = g.Grip;
        var gun = pose.Hang(Bone.Weapon, new SceneObject("gun"));
        gun.Attach(new MeshView(g.Body));
        gun.Add(new SceneObject("mag") { LocalPosition = g.MagazinePlace }).Attach(new MeshView(g.Magazine));
        world.Add(o);
        f.Add(o);
    }
}
(Vector3, Vector3, float)[] views = [(new(-7, 3.4f, -28), new(-7.4f, 2f, -19), 50), (new(-9, 3, -12), new(-7.4f, 2f, -19), 60), (new(-5, 39, -40), new(-5, 0, -18), 44), (new(-14, 3.4f, -24), new(-12, 2.4f, -19), 40)];
for (int i = 0; i < views.Length; i++)
{
    using (world.Enter()) { eye.Position = views[i].Item1; eye.LookAt(views[i].Item2); eye.Find<Camera>()!.FieldOfView = views[i].Item3; }
    for (int k = 0; k < 20; k++)
    {
        using (world.Enter())
            for (int q = 0; q < 6; q++)
            {
                if (q == 1) f[q].Position += f[q].Forward * .02f * 8;
                if (q == 2) f[q].Position += f[q].Right * .02f * 6;
                if (q == 3) f[q].Find<BodyAnimator>()!.SetBool("crouch", true);
                if (q == 4) f[q].Find<BodyAnimator>()!.SetBool("jump", true);
                if (q == 0 && k == 2) f[q].Find<BodyAnimator>()!.SetTrigger("Reload");
            }
        world.Step(0.02f);
    }
    renderer.Draw(world);
    renderer.SavePicture($"/tmp/pic/f{i}.png");
    window.Swap();
}
Console.WriteLine(world.Log.ErrorCount);
