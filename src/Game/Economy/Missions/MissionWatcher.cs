using Engine;
using Game.Core;
using Game.Core.Tables;
using Game.Match;
using Game.Modes;
using Game.Player;
using Game.Weapons;

namespace Game.Economy.Missions;

/// <summary>Reports the local player's actions in a match to the missions.</summary>
public sealed class MissionWatcher : Component
{
    protected override void OnStarted()
    {
        if (GameManager.Instance is not { } match || MissionsManager.Instance is not { } missions) return;
        match.LocalPlayerJoined += player => Watch(match, player, missions);
        Supplies.Current.Used += OnSupplyUsed;
    }

    protected override void OnDestroyed() => Supplies.Current.Used -= OnSupplyUsed;

    static void OnSupplyUsed(Supply supply) => MissionsManager.Instance?.CountUse(supply.WeaponId);

    static void Watch(GameManager match, PlayerManager player, MissionsManager missions)
    {
        missions.EndRows();
        player.KilledEnemy += (_, weapon, byHead) => CountKill(missions, weapon, byHead);
        player.BombPlanter.BombPlaced += () => missions.CountUse(WeaponIds.RemoteBomb);
        player.Life.Died += missions.EndRows;
        match.RoundEnded += won =>
        {
            if (player.Life.IsSpectating) return;                             // spectators don't count
            missions.EndRound(CountsRounds);
            if (won) missions.Count(MissionGoal.Victory);
            missions.RoundPlayed();
        };
    }

    /// <summary>False in modes with one life per round, which have too few kills for tasks with a round limit.</summary>
    static bool CountsRounds => GameModeManager.Instance is not { Mode.Respawns: false };

    static void CountKill(MissionsManager missions, int weapon, bool byHead)
    {
        missions.Count(MissionGoal.TotalKill);
        missions.Count(MissionGoal.KillInRow);
        if (CountsRounds) missions.Count(MissionGoal.KillInRounds);
        if (byHead) missions.Count(MissionGoal.Headshots);
        foreach (var deed in (ReadOnlySpan<MissionGoal>)[MissionGoal.KillWithGun, MissionGoal.KillInRowWithGun,
            MissionGoal.KillWithKnife, MissionGoal.KillWithAxe])
            missions.Count(deed, weapon);
    }
}
