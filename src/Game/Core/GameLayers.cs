using Engine;

namespace Game.Core;

/// <summary>The layers of the game, and which of them touch. Unnamed scenery is on layer 0.</summary>
public static class GameLayers
{
    public static readonly int
        Scenery = Named(0, "Default"), Player = Named(1, "Player"), Body = Named(2, "Body"), DeadBody = Named(3, "DeadBody"),
        PlayerDetector = Named(4, "PlayerDetector"), WeaponDetector = Named(5, "WeaponDetector"), Projectiles = Named(6, "Projectiles"),
        Landmine = Named(7, "Landmine"), LandmineSelf = Named(8, "LandmineSelf"), Volumes = Named(9, "Volumes"),
        InHand = Named(10, "InHand"), Stage = Named(11, "Stage");

    /// <summary>Walls and floors: what hides one from another.</summary>
    public static readonly uint Solid = Layers.Mask(0);

    /// <summary>What a bullet can hit, apart from the one who fires it.</summary>
    public static readonly uint Shootable = Solid | Layers.Mask(1) | Layers.Mask(2);

    static int Named(int layer, string name)
    {
        Layers.Name(layer, name);
        return layer;
    }

    /// <summary>Sets the table of a world: everything touches scenery, the rest only what is named here.</summary>
    public static void Prepare(World world)
    {
        var physics = world.Physics;
        for (int a = 1; a < 32; a++) for (int b = 1; b < 32; b++) physics.SetTouch(a, b, false);
        foreach (int walker in (ReadOnlySpan<int>)[Player, Body])
        {
            physics.SetTouch(walker, Player, true);
            physics.SetTouch(walker, Body, true);
            physics.SetTouch(walker, Volumes, true);
            physics.SetTouch(walker, Projectiles, true);
        }
        physics.SetTouch(WeaponDetector, WeaponDetector, true);
        physics.SetTouch(Player, WeaponDetector, true);
    }
}
