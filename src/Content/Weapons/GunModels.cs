using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Guns;

namespace Content.Weapons;

static class GunModels
{
    public static void Offer()
    {
        for (int i = 0; i < 6; i++) { int variety = i; Resources.Offer("Gun/" + i, () => Rifle(variety)); }
        Resources.Offer("Gun/22", Pistol);
    }

    public static GunLook Rifle(int variety)
    {
        uint main = GunParts.Body, accent = variety switch { 1 => Palette.Teal, 3 => Palette.Amber, 4 => Palette.Iron, 5 => Palette.Coral, _ => GunParts.Dark };
        float barrel = variety switch { 1 => .78f, 3 => 1.2f, 5 => .88f, _ => 1.04f };
        var m = new MeshBuilder(variety);
        m.Block(-.24f, .56f, .14f, .2f, .03f, main);
        m.Block(-.2f, .5f, .155f, .07f, .03f, accent);
        m.Block(-.56f, -.22f, .1f, .15f, -.01f, GunParts.Dark);
        m.Block(-.64f, -.52f, .12f, .24f, -.03f, variety == 4 ? GunParts.Wood : GunParts.Dark);
        m.Block(.5f, .82f, .12f, .13f, .02f, variety == 3 ? GunParts.Wood : GunParts.Dark);
        m.Barrel(.8f, barrel, .035f, .04f, GunParts.Dark);
        m.Barrel(barrel - .06f, barrel + .08f, .055f, .04f, GunParts.Steel);
        m.Light(new(.074f, .05f, .16f), new(.01f, .03f, .34f), GunParts.Glow);
        m.Light(new(-.074f, .05f, .16f), new(.01f, .03f, .34f), GunParts.Glow);
        m.Handle(-.08f, -.04f, GunParts.Dark);
        m.Sight(.12f, .16f);
        var magazine = new MeshBuilder();
        magazine.Of(Surface.Metal, .4f).Box(new(0, -.16f, .02f), new(.08f, .32f, .15f), GunParts.Steel, .02f, pitch: variety is 0 or 4 ? -12 : 0, jitter: 0);
        return new(m.Build(), magazine.Build(), new(0, -.04f, .2f), new(0, .04f, barrel + .1f), new(.09f, .08f, .12f), Engine.Animation.Grip.Rifle);
    }

    public static GunLook Pistol()
    {
        var m = new MeshBuilder();
        m.Block(-.14f, .4f, .11f, .13f, .06f, GunParts.Body);
        m.Block(-.1f, .34f, .12f, .05f, -.01f, GunParts.Dark);
        m.Barrel(.36f, .46f, .035f, .07f, GunParts.Dark);
        m.Handle(-.06f, .0f, GunParts.Grip);
        m.Light(new(.058f, .06f, .1f), new(.008f, .024f, .16f), GunParts.Amber);
        m.Light(new(-.058f, .06f, .1f), new(.008f, .024f, .16f), GunParts.Amber);
        m.Block(.3f, .34f, .03f, .05f, .14f, GunParts.Dark);
        m.Block(-.12f, -.08f, .06f, .05f, .14f, GunParts.Dark);
        var magazine = new MeshBuilder();
        magazine.Of(Surface.Metal, .4f).Box(new(0, -.16f, 0), new(.07f, .3f, .11f), GunParts.Steel, .02f, pitch: -16, jitter: 0);
        return new(m.Build(), magazine.Build(), new(0, -.02f, -.06f), new(0, .07f, .5f), new(.07f, .1f, .1f), Engine.Animation.Grip.Pistol);
    }
}
