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

    static readonly Vector3 stage = new(46, 0, 0);
    const float Heading = 250;

    public static void Register() => Resources.Register<SceneFactory>(Name, () => Build);

    static IEnumerable<SceneObject> Build()
    {
        var record = DataManager.Instance!;
        var eye = new SceneObject("menu camera");
        eye.Attach(new Camera { FieldOfView = 38 });
        eye.Attach(new MenuCamera(stage, Heading));
        var scenery = new SceneObject("scenery");
        scenery.Attach(new MenuScenery());
        return [scenery, Fighter(record.Gamedata.EquippedOutfit, record.Gamedata.EquippedPrimaryGunId), eye];
    }

    static SceneObject Fighter(Outfit outfit, int weaponId)
    {
        var root = new SceneObject("fighter") { LocalPosition = stage, LocalRotation = Rotations.Yaw(Heading) };
        root.Attach(new MenuFighter(outfit, weaponId));
        return root;
    }
}
