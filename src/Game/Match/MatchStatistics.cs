using Engine;
using Game.Core;
using Game.Player;
using Game.Services;

namespace Game.Match;

/// <summary>
/// Counts kills, deaths, rounds and victories of the local player, for their record and for analytics. Saves the record after each round
/// and when the player leaves the match.
/// </summary>
public sealed class MatchStatistics : Component
{
    protected override void OnCreated() => DataManager.Instance!.IsInMatch = true;

    protected override void OnDestroyed()
    {
        if (DataManager.Instance is not { } data) return;
        data.IsInMatch = false;
        data.SaveGameData();
    }

    protected override void OnStarted()
    {
        if (GameManager.Instance is { } match) match.LocalPlayerJoined += player => Track(match, player);
    }

    static void Track(GameManager match, PlayerManager player)
    {
        var data = DataManager.Instance!;
        int kills = 0;
        Analytics.LogScreenView("InGamePlay");
        player.KilledEnemy += (_, weapon, _) =>
        {
            kills++;
            data.GameData.Kills++;
            if (weapon >= 0) data.GameData.AddKillCount(weapon, 1);
        };
        player.PlayerHealth.DeathCounted += () => data.GameData.Deaths++;
        match.RoundEnded += won =>
        {
            if (!match.HasCompeted(player)) return;
            data.GameData.GamesPlayed++;
            if (won)
            {
                data.GameData.Victories++;
                if (match.Mode.HasTeams) OnlineServices.Ranks.AddTeamWin();
            }
            data.SaveGameData();
            Report();
        };

        void Report()
        {
            Analytics.LogEvent(GameValues.MatchKind == MatchKind.Online ? "Round_Online" : "Round_LAN");
            if (match.IsHost) Analytics.LogEvent($"Mode_{match.Mode.Id}");
            Analytics.LogEventWithParam("Kills", "value", kills);
            kills = 0;
        }
    }
}
