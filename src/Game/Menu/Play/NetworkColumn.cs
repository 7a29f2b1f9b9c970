namespace Game.Menu;

/// <summary>Games on one's own network.</summary>
sealed class NetworkColumn() : BattleColumn("network", "On your network");
