using System.Numerics;
using Engine.Drawing;
using Engine.Physics;
using Game.Core;
using Game.Player.Movement;
using static Content.Segments;

namespace Content.Arenas.Pieces;

static class Ladders
{
    /// <summary>A ladder on a wall, from its foot to the top of the wall, facing the given direction.</summary>
    public static void Ladder(this ArenaBuilder a, Vector3 foot, float yaw, float height)
    {
        const float distance = 1.05f;                             // from the wall to the centre of a climbing player
        using var _ = a.At(foot, yaw);
        var m = a.Mesh.Of(Surface.Metal, .4f).Thin();
        foreach (int side in Sides)
            m.Box(new(side * .6f, height / 2 + .5f, .34f), new(.14f, height + 1, .14f), Palette.Safety, .04f);
        for (float y = .5f; y < height + .4f; y += .55f) m.Box(new(0, y, .34f), new(1.2f, .1f, .1f), Palette.Safety, 0);
        a.Add(new Vector3(0, 0, distance), ladder =>
        {
            var bottom = ladder.LocalPosition;
            ladder.Layer = GameLayers.Volumes;
            ladder.Attach(new BoxCollider(new(1, height + .4f, .4f)) { Center = new(0, height / 2 + .2f, 0), IsTrigger = true });
            ladder.Attach(new Ladder(bottom, bottom + new Vector3(0, height, 0)));
        });
    }
}
