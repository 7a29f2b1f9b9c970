using Engine;
using Game.Arena;
using Game.Campaign.Bots;
using Game.Core;
using Game.Hud;
using Game.Match;
using Game.Match.Cameras;
using Game.Menu;
using Game.Online;
using Game.Player;
using Game.Weapons.Scenery;
using Network;

namespace Simulation;

/// <summary>
/// What all devices show at one moment. This is the only place where the checks read from the game: when the game changes, adapt this.
/// </summary>
sealed class MatchView
{
    public static string[] Modes { get; } = [.. ModeRules.All.Select(static mode => mode.Mode.ToString())];
    public static string[] Arenas => ArenaPlan.Names;

    public IReadOnlyList<DeviceView> Devices { get; }

    /// <param name="time">Seconds of undisturbed play.</param>
    /// <param name="before">What the same devices showed at the last check.</param>
    public MatchView(IEnumerable<Device> devices, double time, MatchView? before)
    {
        Devices = [.. devices.Where(static device => device.World is not null).Select(device => Read(device, time, before))];
    }

    DeviceView Read(Device device, double time, MatchView? before)
    {
        using var visit = device.World!.Enter();
        return Read(device, device.World, time, before?.Devices.FirstOrDefault(view => view.World == device.World));
    }

    DeviceView Read(Device device, World world, double time, DeviceView? before)
    {
        var (room, match, record) = (LobbyManager.Instance?.Connection, GameManager.Instance, DataManager.Instance!.Gamedata);
        var rules = GameModeManager.Instance!.Rules;
        var view = new DeviceView
        {
            All = this, World = world, Device = device, Before = before, Player = device.Player!,
            Time = (before?.Time ?? 0) + (world.TimeScale == 0 && room is null ? 0 : time - (before?.RunTime ?? time)), RunTime = time,
            Scene = world.ActiveScene, IsLoading = StartScreenUIManager.Instance!.IsWanted, TimeScale = world.TimeScale,
            Room = room is null ? null : device.Link?.Entered, Me = room?.Me ?? 0, IsMaster = room is { Me: > 0, IsMaster: true },
            IsRoomPlaying = room is { Me: > 0, Room.Phase: Phase.Match }, Members = room?.Room.Members.Count ?? 0,
            Match = match, Respawns = rules.IsRespawnable, HasTeams = rules.HasTeams,
            Bots = GameManager.Settings.NoOfBots, RoundSeconds = GameManager.Settings.RoundSeconds,
            LeastBalance = Math.Min(Math.Min(record.Cash, record.Gold), Math.Min(record.Diamond, record.MedKit)),
            HasWindow = world.Interface.Front is { } front and not (RoundResult or RespawningUiPanel or LoadingPanel),
        };
        if (match is null) return view;
        view.Round = match.RoundsPlayed;
        view.Phase = match.LocalPlayer is null ? MatchPhase.Joining : match.IsBetweenRounds ? MatchPhase.Intermission
            : match.IsFrozen ? MatchPhase.FreezeTime : MatchPhase.Playing;
        (view.SecondsLeft, view.Winner) = (match.SecondsRemainingInRound, match.Winner);
        var teams = TeamManager.Instance!;
        view.TeamPoints = (teams.TeamOne.TeamScore, teams.TeamTwo.TeamScore);
        foreach (var player in match.Players) if (player.Exists()) view.Fighters.Add(Read(player, match, view));
        view.Self = view.Fighters.Find(fighter => fighter.Key == match.LocalPlayer);
        return view;
    }

    static FighterView Read(PlayerManager player, GameManager match, DeviceView on)
    {
        var (score, weapon) = (player.PlayerMissionProgress, player.WeaponManager.CurrentWeapon);
        return new()
        {
            On = on, Key = player, Id = player.PlayerId.Id, Name = player.PlayerId.PlayerName, Team = player.PlayerId.TeamId,
            IsBot = player.IsAI, IsOwned = player.IsDriven, IsAlive = player.IsAlive(), Life = player.Life,
            CanBeHurt = player.DamageHandler.TakeDamage, HasWorkingWeapon = player.WeaponManager.Gun.HasAuthorityToUse,
            Kills = score.NoOfKills, Deaths = score.NoOfDeaths, Position = player.Object.Position,
            Health = player.PlayerHealth.Health, Gun = weapon?.WeaponId ?? -1, Rounds = weapon?.CurrentAmmo ?? 0,
        };
    }
}
