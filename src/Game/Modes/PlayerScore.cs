namespace Game.Modes;

/// <summary>Kills and deaths of a player in one round. <see cref="GameMode.ScoreOf"/> tells how much they are worth.</summary>
public readonly record struct PlayerScore(int Kills, int Deaths, int HeadShots);
