using System.Diagnostics;
using System.Numerics;
using Content;
using Engine;
using Engine.Desktop;
using Engine.Desktop.Rendering;
using Engine.Drawing;
using Game.Match;

var sw = Stopwatch.StartNew();
GameContent.Offer();
var world = new World();
using var window = new DesktopWindow("Zantorix", 1280, 720);
Console.WriteLine($"window {sw.ElapsedMilliseconds}");
var renderer = new Renderer(window, Enum.Parse<QualityLevel>(args[0]));
Console.WriteLine($"renderer {sw.ElapsedMilliseconds} {window.Driver}");
SceneObject eye;
using (world.Enter())
{
    var plan = Resources.Load<ArenaPlan>("RuinKorrid")!;
    Console.WriteLine($"plan {sw.ElapsedMilliseconds}");
    world.Add(plan.Scenery());
    world.Drawing.Air = plan.Air;
    eye = world.Add("eye");
    eye.Attach(new Camera());
}
Console.WriteLine($"scene {sw.ElapsedMilliseconds}");
(Vector3, Vector3, float)[] views = [(new(-24, 5, -8), new(0, 2.6f, 0), 56), (new(0, 39, -24), new(0, 0, -2), 44), (new(-46, 3.4f, 6), new(0, 3, 0), 64), (new(0,110,-1), default, 50), (new(30, 4, 22), new(0, 4, 40), 64), (new(-40, 7, -26), new(0, 1, 0), 60)];
for (int i = 0; i < views.Length; i++)
{
    using (world.Enter()) { eye.Position = views[i].Item1; eye.LookAt(views[i].Item2); eye.Find<Camera>()!.FieldOfView = views[i].Item3; }
    for (int k = 0; k < 4; k++)
    {
    world.Step(0.02f);
    double t = sw.Elapsed.TotalMilliseconds;
    renderer.Draw(world);
    window.Gl.Finish();
    if (k == 3) { Console.WriteLine($"frame {sw.Elapsed.TotalMilliseconds - t:0.0} cpu {renderer.Milliseconds:0.00} draws {renderer.Draws}"); renderer.SavePicture($"/tmp/pic/{args[0]}{i}.png"); }
    window.Swap();
    }
}
Console.WriteLine(world.Log.ErrorCount);
