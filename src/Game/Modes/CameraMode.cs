namespace Game.Modes;

public enum CameraMode { TopView, FPS, ThirdPerson }
