/*
 * Takes a snapshot of every device that has a world, as one view per device with one view per
 * fighter inside it. The constructor enters each world in turn and fills its view from the game's
 * static instances and from the device's recorder. Views are linked to those of the previous
 * check, so that durations and changes can be measured across checks. Time must be set before the
 * devices are read, and hits are counted only when all views exist. Kills are counted separately,
 * from the deaths that the victims' devices recorded.
 */
using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Arena;
using Game.Bots;
using Game.Control.Cameras;
using Game.Core;
using Game.Economy;
using Game.Hud;
using Game.Match;
using Game.Menu;
using Game.Modes;
using Game.Online;
using Game.Player;
using Game.Weapons;
using Game.Weapons.Scenery;
using Network;

namespace Simulation;

/// <summary>
/// State of the match on all devices at one moment. The checks read the game only here and in <see cref="Recorder"/>, so adapt these two
/// when the game changes.
/// </summary>
sealed class MatchView
{
    /// <summary>
    /// Read once, when the type is initialized. RandomScenario picks from this list by index, so
    /// its order decides which mode a seed gets.
    /// </summary>
    public static string[] Modes { get; } = [.. GameMode.All.Select(static mode => mode.Id)];
    public static string[] Arenas => ArenaPlan.Names;

    /// <summary>
    /// Devices without a world are left out, so an index here can differ from the device's index in
    /// the scenario.
    /// </summary>
    public IReadOnlyList<DeviceView> Devices { get; }

    /// <summary>Seconds of play, without those in which a device was stalled or interrupted.</summary>
    public double Time { get; }

    /// <summary>True if any device was stalled or interrupted since the previous check.</summary>
    public bool WasDisturbed { get; }

    /// <summary>Value of <see cref="Time"/> at the latest disturbance.</summary>
    public double CalmSince { get; }

    /// <param name="before">The previous check.</param>
    public MatchView(Device[] devices, double time, bool wasDisturbed, MatchView? before)
    {
        // These fields come first because Read already uses Time and passes this object on to the
        // device views.
        all = devices;
        (Time, WasDisturbed, CalmSince) = (time, wasDisturbed, wasDisturbed ? time : before?.CalmSince ?? 0);
        // The collection expression runs the query at once, so each world is entered, read and
        // left before the next one.
        Devices = [.. devices.Where(static device => device.World is not null).Select(device =>
        {
            // The static instances that Read uses are looked up while this world is entered.
            using var visit = device.World!.Enter();
            // The previous view is found by its world, not by its device. A client that got a new
            // world therefore starts without a history.
            return Read(device, device.World, before?.Devices.FirstOrDefault(view => view.World == device.World), before);
        })];
        // Waits until Devices is assigned, since a device's hits can only be compared with the
        // others when all views are there.
        foreach (var device in Devices) device.CountHits();
        // Each view refers to its predecessor. If those links stayed, the latest view would keep
        // all earlier ones in memory.
        foreach (var device in before?.Devices ?? []) device.DropPrevious();
    }

    /// <summary>True if no action of the scenario ends a round early.</summary>
    public bool RoundsEndInTime { get; init; } = true;

    /// <summary>
    /// Includes devices that have no world now, because their recorders still hold deaths that
    /// DeathsBy must count.
    /// </summary>
    readonly Device[] all;

    /// <summary>
    /// Number of players killed by this one in the current round, according to the victims' devices. Null if some messages may have been
    /// lost with a connection.
    /// </summary>
    public int? DeathsBy(FighterView killer)
    {
        int deaths = 0;
        foreach (var device in all)
            foreach (var death in device.Recorder.Deaths)
            {
                // The round key contains the room and the match too, so equal round numbers of
                // different matches don't mix.
                if (death.Killer != killer.Id || death.Round != killer.On.RoundKey) continue;
                // One doubtful death makes the whole count unknown. If the victim's device was
                // replaced as host at 100 s, a death at 95 s gives null, but one at 85 s still
                // counts, as 15 s is beyond the timeout of 12 s.
                if (death.IsUncertain || device.Recorder.WasReplacedAsHostAfter(death.At)) return null;
                deaths++;
            }
        return deaths;
    }

    /// <summary>
    /// Must be called while the world is entered. Works without a room and without a match, and
    /// then leaves their values at the defaults.
    /// </summary>
    DeviceView Read(Device device, World world, DeviceView? before, MatchView? lastCheck)
    {
        var (room, match, record, input) =
            (RoomMembership.Instance?.Connection, GameManager.Instance, DataManager.Instance!, device.Player!);
        var (mode, money, front) = (MatchSettings.Current.Mode, record.GameData, world.Interface.Front);
        // A time scale of zero only counts as a pause outside a room.
        bool isPaused = world.TimeScale == 0 && room is null;
        // The device's own time stands still during a pause. If it was 40 s and the checks were at
        // 100 s and 102 s, it becomes 42 s, or stays at 40 s when paused. A new world starts with
        // the common time. Round results, the death screen and the loading panel don't count as
        // windows.
        var view = new DeviceView
        {
            AllDevices = this, World = world, Device = device, Before = before,
            Time = before is null ? Time : before.Time + (isPaused ? 0 : Time - lastCheck!.Time),
            Room = room is null ? null : device.Link?.Entered, Me = room?.Me ?? 0, IsHost = room is { Me: > 0, IsHost: true },
            IsRoomPlaying = room is { Me: > 0, Room.Phase: Phase.Match }, Members = room?.Room.Members.Count ?? 0,
            Match = match, Mode = mode.Id, Respawns = mode.Respawns, HasTeams = mode.HasTeams,
            Bots = MatchSettings.Current.BotCount, RoundSeconds = MatchSettings.Current.RoundSeconds,
            Scene = world.ActiveScene, IsLoading = LoadingScreen.Instance!.IsRequested, TimeScale = world.TimeScale,
            HasWindow = front is not null and not (RoundResult or DeathScreen or LoadingPanel),
            HasRespawnScreen = front is DeathScreen,
            Cash = money.Cash, LeastBalance = Math.Min(Math.Min(money.Cash, money.Gold), Math.Min(money.Diamond, money.MedKit)),
            HasOwnAutoFire = record.Device.GameSettings.AutoFire, HasAutoFire = MatchSettings.Current.AutoFire,
            IgnoredEscapes = input.IgnoredEscapes, HoldsMovementKey = input.HoldsMovementKey, HoldsTrigger = input.HoldsTrigger,
            Hits = device.Recorder.Hits, ItemsUsed = device.Recorder.ItemsUsed, ChatLines = device.Recorder.ChatLines,
            ObjectsInMenu = before?.ObjectsInMenu ?? [],
        };
        if (match is not null) ReadMatch(view, match, device.Recorder);
        // Follows ReadMatch, so the history includes this check's match, and precedes the use of
        // MatchSince below.
        view.UpdateHistory();
        const float settling = 1;
        // Counts the objects once, in the check that passes the settling time. With 0.8 s at the
        // previous check and 1.3 s now it counts, but at 1.8 s it doesn't, because the previous
        // value is already above 1.
        if (match is null && !view.IsLoading && before is not null
            && before.Time - before.MatchSince < settling && view.Time - view.MatchSince >= settling)
            view.ObjectsInMenu.Add(world.CountObjects());
        return view;
    }

    static void ReadMatch(DeviceView view, GameManager match, Recorder recorder)
    {
        // Must come first: for a new match it clears the old top speeds, which are read for each
        // fighter below.
        recorder.Watch(match);
        view.Round = match.State.Round;
        view.RoundKey = view.Device.RoundOf(view.Round);
        // The first condition that holds wins, so a device without a local player is joining even
        // between rounds.
        view.Phase = match.LocalPlayer is null ? MatchPhase.Joining : match.IsBetweenRounds ? MatchPhase.Intermission
            : match.IsFrozen ? MatchPhase.FreezeTime : MatchPhase.Playing;
        (view.SecondsLeft, view.Winner, view.HalfSize) = (match.SecondsLeft, match.Winner, match.Plan.HalfSize);
        view.TeamPoints = (match.Scoreboard.TeamScore(1), match.Scoreboard.TeamScore(2));
        view.IsGateOpen = view.World.Find("gate")?.Find<GateController>() is { IsGateOpened: true };
        // Joined ids turn the set of exploded barrels into one string, which can be compared
        // between devices directly.
        view.ExplodedBarrels = string.Join(' ', BarrelManager.Instance!.Barrels.Where(b => b.HasExploded).Select(b => b.Id));
        view.UsedCrates = string.Join(' ', CrateManager.Instance!.Crates.Where(c => !c.Object.Active).Select(c => c.Id));
        // The recorder keeps its latest result, so one from another match or an earlier round is
        // ignored here.
        if (recorder.Result is { } result && result.Match == match && result.Round == view.Round)
            (view.IsShownVictory, view.ShownScoreboard) = (result.IsVictory, result.Scoreboard);
        view.EarnedExperience = RoundRewards.Instance!.Earned.Xp;
        foreach (var player in match.Players) if (player.Exists()) view.Fighters.Add(Read(player, view));
        // Needs the fighters from the line above, and must be set before ReadScreen, which skips
        // the camera without it.
        view.Self = view.Fighters.Find(fighter => fighter.Key == match.LocalPlayer);
        ReadScreen(view);
    }

    static void ReadScreen(DeviceView view)
    {
        foreach (var canvas in view.World.Interface.Canvases)
            if (canvas.Find<MatchUi>() is { } screens) view.HasHud = screens.Hud.ActiveInHierarchy;
        if (CameraManager.Instance is not { } cameras || view.Self is not { } self) return;
        // Greatest distance from the camera to the player's eye that is accepted in each mode. It
        // is stored next to the measured distance.
        float allowed = cameras.CameraMode switch { CameraMode.FPS => 3, CameraMode.ThirdPerson => 16, _ => 60 };
        view.Camera = (allowed, Vector3.Distance(cameras.Object.Position, ((PlayerManager)self.Key).Eye));
        view.CameraFollowsAnother = cameras.Spectator.Target is { } target && target != self.Key;
    }

    static bool IsDrawn(PlayerManager player)
    {
        // One running view with a shape, anywhere below the player's object, is enough.
        var views = new List<View>();
        player.Object.FindAllInChildren(views);
        return views.Exists(static view => view.Running && view.Shape is not null);
    }

    static FighterView Read(PlayerManager player, DeviceView on)
    {
        var (score, health, gun, weapon) = (player.Score, player.PlayerHealth, player.WeaponManager.Gun,
            player.WeaponManager.CurrentWeapon);
        // Looks for the same player object on the same device, so Since remains the time at which
        // this device first saw it.
        var before = on.Before?.Fighters.Find(fighter => fighter.Key == player);
        bool hasVictor = GameManager.Instance!.Phase == Game.Modes.MatchPhase.Victory;       // nobody can be hurt then, as intended
        // Without a weapon in hand, Gun is -1 and its other values are zero. HasFoundGun is true
        // only for the local player, while the primary gun in hand differs from the one equipped
        // in the saved data.
        return new()
        {
            On = on, Key = player, Before = before, Since = before?.Since ?? on.Time,
            Id = player.PlayerId.Id, Name = player.PlayerId.PlayerName, Team = player.PlayerId.TeamId,
            Outfit = $"{player.Appearance.Outfit}", IsBot = player.IsBot, IsOwned = player.IsOwned,
            IsAlive = player.IsAlive(), IsSpectator = player.Life.IsSpectating, Life = player.Life.Number,
            CanTakeDamage = player.Life.CanTakeDamage || hasVictor, HasWorkingWeapon = player.Life.CanUseWeapons,
            HoldsShield = player.WeaponManager.IsShieldRaised, IsDrawn = IsDrawn(player),
            Kills = score.Kills, Deaths = score.Deaths,
            Medals = string.Join(' ', Medal.All.Select(medal => player.Medals[medal])),
            Position = player.Object.Position, TopSpeed = on.Device.Recorder.TopSpeedOf(player),
            Health = health.HealthPercent, Armour = health.ArmourPercent,
            Gun = weapon?.WeaponId ?? -1, Rounds = weapon?.ClipAmmo ?? 0, NextShot = weapon?.NextShot ?? 0,
            IsDetonator = gun.IsDetonator, IsClimbing = player.PlayerController.IsClimbing,
            SeesOpponent = player.Find<BotBrain>() is { Enabled: true, SeesTarget: true },
            HasFoundGun = player.IsLocalPlayer() && weapon is { WeaponId: var id } && player.WeaponManager.Loadout.PrimaryGun == id
                && id != DataManager.Instance!.GameData.EquippedPrimaryGunId,
        };
    }
}
