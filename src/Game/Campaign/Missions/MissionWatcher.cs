using Engine;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Match;
using Game.Player;

namespace Game.Campaign.Missions;

/// <summary>Tells the missions what this device's player does in a match.</summary>
public sealed class MissionWatcher : Component
{
    protected override void OnStarted()
    {
        if (GameManager.Instance is not { } match || MissionsManager.Instance is not { } missions) return;
        match.LocalPlayerSet += player => Watch(match, player, missions);
        Supplies.Current.Used += OnSupplyUsed;
    }

    protected override void OnDestroyed() => Supplies.Current.Used -= OnSupplyUsed;

    static void OnSupplyUsed(Supply supply) => MissionsManager.Instance?.CountUse(supply.WeaponId);

    static void Watch(GameManager match, PlayerManager player, MissionsManager missions)
    {
        missions.EndRows();
        player.KilledEnemy += (_, weapon, byHead) => CountKill(missions, weapon, byHead);
        player.Remoter.RemoterPlaced += () => missions.CountUse(DataManager.RemoterId);
        player.PlayerDied += missions.EndRows;
        match.RoundEnded += won =>
        {
            if (player.IsAway) return;                             // only watched
            missions.EndRound(CountsRounds);
            if (won) missions.Count(MissionParamEnum.Victory);
            missions.RoundPlayed();
        };
    }

    /// <summary>A round with one life has too few kills for a task that allows only so many rounds.</summary>
    static bool CountsRounds => GameModeManager.Instance is not { Mode.Respawns: false };

    static void CountKill(MissionsManager missions, int weapon, bool byHead)
    {
        missions.Count(MissionParamEnum.TotalKill);
        missions.Count(MissionParamEnum.KillInRow);
        if (CountsRounds) missions.Count(MissionParamEnum.KillInRounds);
        if (byHead) missions.Count(MissionParamEnum.Headshots);
        foreach (var deed in (ReadOnlySpan<MissionParamEnum>)[MissionParamEnum.KillWithGun, MissionParamEnum.KillInRowWithGun,
            MissionParamEnum.KillWithKnife, MissionParamEnum.KillWithAxe])
            missions.Count(deed, weapon);
    }
}
