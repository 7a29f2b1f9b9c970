namespace Game.Modes;

/// <summary>Camera perspective of a player.</summary>
public enum CameraMode { TopView, FPS, ThirdPerson }
