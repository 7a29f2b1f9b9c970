using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Core;
using Game.Core.Tables;
using Game.Match;

namespace Game.Menu;

/// <summary>What stands behind the menus: the first arena in the sun, and one's own fighter in front of it.</summary>
public static class MenuScene
{
    public const string Name = "Mainmenu";

    static readonly Vector3 stage = new(46, 0, 0);
    const float Heading = 250;

    public static void Offer() => Resources.Offer<SceneRecipe>(Name, () => Build);

    static IEnumerable<SceneObject> Build()
    {
        var plan = Resources.Load<ArenaPlan>(ArenaPlan.Names[0])
            ?? throw new InvalidOperationException("There is no arena to stand behind the menu.");
        var record = DataManager.Instance!;
        var eye = new SceneObject("menu camera");
        eye.Attach(new Camera { FieldOfView = 38 });
        eye.Attach(new MenuCamera(stage, Heading));
        return [plan.Scenery(), Fighter(record.EquippedOutfit, record.Gamedata.EquippedPrimaryGunId), eye, Air(plan)];
    }

    static SceneObject Air(ArenaPlan plan)
    {
        var air = new SceneObject("air");
        air.Attach(new MenuAir(plan.Air));
        return air;
    }

    static SceneObject Fighter(Outfit outfit, int weaponId)
    {
        var root = new SceneObject("fighter") { LocalPosition = stage, LocalRotation = Turn.Yaw(Heading) };
        root.Attach(new MenuFighter(outfit, weaponId));
        return root;
    }

    sealed class MenuAir(Atmosphere air) : Component
    {
        protected override void OnCreated() => World.Drawing.Air = air;
    }
}
