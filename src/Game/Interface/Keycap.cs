using Engine;
using Game.Core;

namespace Game.Interface;

/// <summary>What stands on the key, the mouse button or the pad's button for something, as the player's own keyboard has it.</summary>
public static class Keycap
{
    public static string For(string action, bool pad)
    {
        string name = World.Current.Input.Bindings.HintFor(action, pad);
        return pad ? name : Texts.Of(name);                        // a pad's buttons are called the same everywhere
    }
}
