namespace Game.Match;

public enum CameraMode { TopView, FPS, ThirdPerson }
