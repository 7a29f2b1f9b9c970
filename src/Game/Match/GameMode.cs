namespace Game.Match;

/// <summary>
/// The names travel as text: they are part of rooms, broadcasts and preferences. Which of them can be played stands in
/// <see cref="ModeRules.All"/>.
/// </summary>
public enum GameMode { DeathMatch, SurvivalMatch, TeamdeathMatch, HardcoreMode, FlagMode, BombMode, None }

public enum CameraMode { TopView, FPS, ThirdPerson }
