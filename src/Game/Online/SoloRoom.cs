using Engine;

namespace Game.Online;

/// <summary>Adds the players of a match against bots, which is a room with one member.</summary>
public sealed class SoloRoom(Connection connection) : Component
{
    readonly PlayerSpawner spawner = new(connection);

    protected override void OnFrame() => spawner.Update();
}
