using Content;
using Engine;
using Engine.Desktop;
using Engine.Desktop.Interface;
using Engine.Desktop.Rendering;
using Engine.Drawing;
using Engine.Interface;
using Game.Interface;
using Game.Match;

GameContent.Offer();
var world = new World();
using var window = new DesktopWindow("Zantorix", int.Parse(args[1]), int.Parse(args[2]));
var renderer = new Renderer(window, Enum.Parse<QualityLevel>(args[0])) { Interface = new InterfacePass(window.Gl) };
using (world.Enter())
{
    var plan = Resources.Load<ArenaPlan>("RuinKorrid")!;
    world.Add(plan.Scenery());
    world.Drawing.Air = plan.Air;
    var eye = world.Add("eye");
    eye.Attach(new Camera());
    eye.Position = new(-24, 5, -8); eye.LookAt(new(0, 2, 0));
    var canvas = world.Add(new Canvas("menu"));
    var panel = new GalleryPanel();
    canvas.Add(panel.Build());
    panel.Show();
}
for (int i = 0; i < 20; i++) world.Step(.02f);
renderer.Draw(world);
renderer.SavePicture("/tmp/pic/gallery.png");
Console.WriteLine(string.Join("\n", world.Log.Errors));
