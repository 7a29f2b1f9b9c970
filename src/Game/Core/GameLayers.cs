using Engine;

namespace Game.Core;

/// <summary>Collision layers of the game. Scenery without a layer is on layer 0.</summary>
public static class GameLayers
{
    public const int Scenery = 0, Player = 1, Body = 2, DeadBody = 3, Soft = 4, WeaponDetector = 5, Projectiles = 6, Landmine = 7,
        LandmineSelf = 8, Volumes = 9, InHand = 10;

    /// <summary>Layers that nothing passes: walls and floors.</summary>
    public static readonly uint Solid = Layers.Mask(Scenery);

    /// <summary>Layers that block the view: also leaves, flags and cloth.</summary>
    public static readonly uint Opaque = Solid | Layers.Mask(Soft);

    /// <summary>Layers of living players.</summary>
    public static readonly uint Bodies = Layers.Mask(Player) | Layers.Mask(Body);

    /// <summary>Layers that bullets hit, except for the shooter.</summary>
    public static readonly uint Shootable = Solid | Bodies;

    /// <summary>Sets up the collision matrix of a world. Everything collides with scenery; other pairs are listed here.</summary>
    public static void SetUp(World world)
    {
        var physics = world.Physics;
        for (int a = 1; a < 32; a++) for (int b = 1; b < 32; b++) physics.SetLayerCollision(a, b, false);
        foreach (int layer in (ReadOnlySpan<int>)[Player, Body])
        {
            physics.SetLayerCollision(layer, Player, true);
            physics.SetLayerCollision(layer, Body, true);
            physics.SetLayerCollision(layer, Volumes, true);
        }
        physics.SetLayerCollision(WeaponDetector, WeaponDetector, true);
        physics.SetLayerCollision(Player, WeaponDetector, true);
    }
}
