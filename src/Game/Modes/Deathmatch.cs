namespace Game.Modes;

/// <summary>Everybody against everybody; most kills win.</summary>
public sealed class Deathmatch() : GameMode("DeathMatch", "Deathmatch", "Free for all", "skull");
