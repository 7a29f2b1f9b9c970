using Content;
using Engine;
using Game.Core;

namespace Tests;

/// <summary>A test of the player's saved data.</summary>
public abstract class RecordTest : GameTest
{
    static RecordTest() => GameContent.Register();

    /// <summary>Loads the saved data, as after a restart.</summary>
    protected DataManager Start()
    {
        World.Find("data")?.Destroy();
        World.Step(0);
        return World.Add("data").Attach(new DataManager());
    }
}
