namespace Game.Weapons;

/// <summary>Camera perspective of a player.</summary>
public enum CameraMode { TopView, FPS, ThirdPerson }
