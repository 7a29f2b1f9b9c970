namespace Game.Modes;

/// <summary>Free-for-all game mode. The player with the most kills wins.</summary>
public sealed class Deathmatch() : GameMode("DeathMatch", "Deathmatch", "Free for all", "skull");
