namespace Game.Menu;

/// <summary>Rooms beyond this network.</summary>
sealed class OnlineColumn() : BattleColumn("globe", "Online");
