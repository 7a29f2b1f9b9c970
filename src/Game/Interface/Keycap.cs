using Engine;
using Game.Core;

namespace Game.Interface;

/// <summary>Label of the key, mouse button or gamepad button bound to an action, for the player's keyboard layout.</summary>
public static class Keycap
{
    public static string For(string action, bool isGamepad)
    {
        string name = World.Current.Input.Bindings.HintFor(action, isGamepad);
        return isGamepad ? name : Texts.Of(name);                  // gamepad buttons have the same names in every language
    }

    /// <summary>Whether the device in use has a key or button for an action. A touch screen has none.</summary>
    public static bool IsShown(string action) =>
        World.Current.Input is { UsesTouch: false } input && input.Bindings.HintFor(action, input.UsesGamepad) != "";
}
