using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Core;
using Game.Core.Tables;

namespace Game.Menu;

/// <summary>The scene behind the menu: the first arena with the player's fighter in front.</summary>
public static class MenuScene
{
    public const string Name = "Mainmenu";

    static readonly Vector3 fighterPosition = new(46, 0, 0);
    const float Heading = 250;

    public static void Register() => Resources.Register<SceneFactory>(Name, () => Build);

    static IEnumerable<SceneObject> Build()
    {
        var record = DataManager.Instance!;
        var camera = new SceneObject("menu camera");
        camera.Attach(new Camera { FieldOfView = 38 });
        camera.Attach(new MenuCamera(fighterPosition, Heading));
        var scenery = new SceneObject("scenery");
        scenery.Attach(new MenuScenery());
        return [Fighter(record.GameData.EquippedOutfit, record.GameData.EquippedPrimaryGunId), camera, scenery];
    }

    static SceneObject Fighter(Outfit outfit, int weaponId)
    {
        var root = new SceneObject("fighter") { LocalPosition = fighterPosition, LocalRotation = Rotations.Yaw(Heading) };
        root.Attach(new MenuFighter(outfit, weaponId));
        return root;
    }
}
