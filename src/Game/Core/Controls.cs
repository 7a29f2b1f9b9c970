using Engine.Input;

namespace Game.Core;

/// <summary>Default key, mouse and gamepad bindings.</summary>
public static class Controls
{
    /// <param name="explosives">Bindings of the throwables.</param>
    public static void SetDefaults(Bindings bindings, IEnumerable<ButtonBinding> explosives)
    {
        foreach (var button in (ButtonBinding[])[.. combat, .. explosives, .. other]) bindings.Set(button);
        bindings.Set(new AxisBinding("MoveHorizontal", "Left", "Right", PadAxis.LeftX));
        bindings.Set(new AxisBinding("MoveVertical", "Back", "Forward", PadAxis.LeftY, Inverted: true));
        bindings.Set(new AxisBinding("LookHorizontal", "LookLeft", "LookRight", PadAxis.RightX));
        bindings.Set(new AxisBinding("LookVertical", "LookUp", "LookDown", PadAxis.RightY));
    }

    static readonly ButtonBinding[] combat =
    [
        new("Forward", "Forward", Key.W),
        new("Back", "Back", Key.S),
        new("Left", "Left", Key.A),
        new("Right", "Right", Key.D),
        new("Sprint", "Sprint", Key.LeftShift, null, PadButton.LeftStick),
        new("HudAutoRun", "Auto-run", Key.X),
        new("Jump", "Jump", Key.Space, null, PadButton.A),
        new("Crouch", "Crouch", Key.C, null, PadButton.B, Key.LeftControl),
        new("HudFire", "Fire", Key.None, MouseButton.Left, PadButton.RightTrigger),
        new("HudAim", "Aim", Key.None, MouseButton.Right, PadButton.LeftTrigger),
        new("HudAim1", "Aim in current view", Key.None, MouseButton.Middle),
        new("HudReload", "Reload", Key.R, null, PadButton.X),
        new("HudCycleWeapons", "Switch gun", Key.Q, null, PadButton.Y),
        new("HudPrimary", "Primary gun", Key.D1),
        new("HudSecondary", "Secondary gun", Key.D2),
        new("HudThird", "Found gun or knife", Key.D3),
        new("HudNextGun", "Next gun", Key.None, MouseButton.WheelDown),
        new("HudPreviousGun", "Previous gun", Key.None, MouseButton.WheelUp),
        new("HudKnife", "Knife", Key.F),
        new("HudAxe", "Axe", Key.Z),
        new("HudThrow", "Throw", Key.G, null, PadButton.RightShoulder),
        new("HudRocket", "Rocket", Key.B, null, PadButton.RightStick),
        new("HudDetonate", "Detonate", Key.N, null, PadButton.Left), // only while a bomb is placed; otherwise shows the mission
        new("HudNextExplosive", "Next throwable", Key.T, null, PadButton.Right),
    ],
    other =
    [
        new("HudMedKit", "Medkit", Key.H, null, PadButton.Down),
        new("HudTake", "Pick up", Key.E, null, PadButton.LeftShoulder),
        new("HudMission", "Mission", Key.M, null, PadButton.Left),
        new("HudChat", "Chat", Key.Enter),
        new("HudCameraMode", "Change view", Key.V, null, PadButton.Up),
        new("HudScores", "Scoreboard", Key.Tab, null, PadButton.Back),
        new("LookLeft", "Look left", Key.Left),
        new("LookRight", "Look right", Key.Right),
        new("LookUp", "Look up", Key.Up),
        new("LookDown", "Look down", Key.Down),
    ];
}
