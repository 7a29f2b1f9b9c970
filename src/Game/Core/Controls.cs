using Engine.Input;

namespace Game.Core;

/// <summary>Which keys, mouse buttons and pad buttons do what, until a player changes them.</summary>
public static class Controls
{
    public static void Prepare(Bindings bindings)
    {
        bindings.Set(new AxisBinding("HudHorizontal", Key.A, Key.D, PadAxis.LeftX));
        bindings.Set(new AxisBinding("HudVertical", Key.S, Key.W, PadAxis.LeftY, Turned: true));
        bindings.Set(new AxisBinding("HudHorizontal1", Key.Left, Key.Right, PadAxis.RightX));
        bindings.Set(new AxisBinding("HudVertical1", Key.Up, Key.Down, PadAxis.RightY));
        foreach (var button in buttons) bindings.Set(button);
    }

    static readonly ButtonBinding[] buttons =
    [
        new("HudFire", "Fire", Key.None, MouseButton.Left, PadButton.RightTrigger),
        new("HudAim", "Aim", Key.None, MouseButton.Right, PadButton.LeftTrigger),
        new("HudReload", "Reload", Key.R, null, PadButton.X),
        new("HudCycleWeapons", "Switch gun", Key.Q, null, PadButton.Y),
        new("Jump", "Jump", Key.Space, null, PadButton.A),
        new("Crouch", "Crouch", Key.C, null, PadButton.B, Key.LeftControl),
        new("Fire2", "Sprint", Key.LeftShift, null, PadButton.LeftStick),
        new("HudAutoRun", "Keep running", Key.X, null, PadButton.None),
        new("HudCameraMode", "Change view", Key.V, null, PadButton.Up),
        new("HudMedKit", "Medkit", Key.H, null, PadButton.Down),
        new("HudMission", "Mission", Key.M, null, PadButton.Left),
        new("HudScores", "Scores", Key.Tab, null, PadButton.Back),
    ];
}
