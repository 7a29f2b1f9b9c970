using Engine;
using Game.Core;
using Game.Player;

namespace Game.Match;

/// <summary>Writes into the player's record what he does in matches, and saves it when a round is over.</summary>
public sealed class RecordKeeper : Component
{
    protected override void OnCreated() => DataManager.Instance!.IsInMatch = true;
    protected override void OnDestroyed() { if (DataManager.Instance is { } data) data.IsInMatch = false; }

    protected override void OnStarted()
    {
        if (GameManager.Instance is { } match) match.LocalPlayerSet += player => Follow(match, player);
    }

    static void Follow(GameManager match, PlayerManager player)
    {
        var data = DataManager.Instance!;
        player.KilledEnemy += (_, weapon, _) =>
        {
            data.SessionKill++;
            data.Gamedata.Kills++;
            if (weapon >= 0) data.Gamedata.AddKillCount(weapon, 1);
        };
        player.PlayerDied += () => { if (!player.IsAway) data.Gamedata.Deaths++; };
        match.RoundEnded += won =>
        {
            if (player.IsAway) return;                             // he has only watched
            data.Gamedata.GamesPlayed++;
            if (won)
            {
                data.SessionVictory++;
                data.Gamedata.Victories++;
            }
            data.SaveGameData(compulsory: true);
        };
    }
}
