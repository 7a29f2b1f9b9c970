using System.Numerics;
using Game.Bots;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Economy.Missions;
using Game.Match;
using Game.Modes;
using Game.Online;
using Game.Player;

namespace Benchmarks;

/// <summary>
/// Minutes that players need for each mission, and the stars that this earns. Run it after changing bots, weapons or missions. Eight of ten
/// average players should finish a mission within 20 minutes, the last one within 35, and half of the beginners within 30. Numbers after
/// "missions" select some of them, "beginners" or "experts" other players, and the id of a game mode another one than Team deathmatch.
/// Beginners win most easily in Survival.
/// </summary>
static class MissionsBench
{
    const int Players = 10, MaxMinutes = 60, RoundSeconds = 300, Threads = 3, Stock = 20;

    /// <summary>Distance at which players draw a knife or axe, and from which they attack with it.</summary>
    const float DrawDistance = 14, MeleeDistance = 2;

    static readonly string[] arenas = ArenaPlan.Names, words = Environment.GetCommandLineArgs();

    static readonly BotSkill baseSkill = words.Contains("experts") ? BotSkill.Veteran : !words.Contains("beginners") ? BotSkill.Average
        : BotSkill.Average with { Notice = .6f, TurnSpeed = 200, Error = 8, SteadySeconds = 2 };

    static readonly string mode = Array.Find(words, static word => GameMode.Of(word) is not null) ?? "TeamdeathMatch";

    public static void Run()
    {
        int[] chosen = [.. words.Where(static word => int.TryParse(word, out _)).Select(int.Parse)];
        for (int id = 1; id <= MissionTable.Instance.Count; id++)
        {
            if (chosen.Length > 0 && !chosen.Contains(id)) continue;
            var (mission, results) = (MissionTable.Instance.Get(id), new (int Minutes, int Stars)[Players]);
            Parallel.For(0, Players, new() { MaxDegreeOfParallelism = Threads },
                i => results[i] = Play(mission, arenas[(id + i) % arenas.Length], seed: id * Players + i));
            Array.Sort(results);
            Console.WriteLine($"{id,2} {mission.MissionName,-18}{string.Concat(results.Select(static r => $"{r.Minutes,3}"))}, stars "
                + string.Join(" ", results.Select(static r => r.Stars)));
        }
    }

    /// <summary>Plays a mission until it is completed or the time is up, which earns no star.</summary>
    static (int Minutes, int Stars) Play(Mission mission, string arena, int seed)
    {
        var world = Matches.Begin(seed, mode, RoundSeconds, arena, () =>
        {
            FulfilInMenu(mission);
            PlayerSpawner.LocalPlayerSkill = SkillFor(MissionsManager.Instance!);
        });
        world.Drawing.HasRenderer = false;
        using var visit = world.Enter();
        world.RunUntil(static () => GameManager.Instance is { LocalPlayer: not null });
        var missions = MissionsManager.Instance!;
        var progress = missions.CurrentMissionInPlay!;
        GameManager.Instance!.RoundBegan += EquipGun;
        double start = world.Time;
        while (!progress.IsCompleted && world.Time - start < MaxMinutes * 60)
        {
            world.Run(.25f);
            Pursue(GameManager.Instance.LocalPlayer!, missions);
        }
        return ((int)Math.Ceiling((world.Time - start) / 60), progress.RewardStar);
    }

    /// <summary>A player who keeps the gun that a task needs, and gets close to enemies for a knife or axe.</summary>
    static BotSkill SkillFor(MissionsManager missions) => baseSkill with
    {
        KeepsGun = missions.FindOpenTask(static task => task.NeedsEquippedGun) is not null,
        Distance = missions.FindOpenTask(IsMelee) is null ? baseSkill.Distance : MeleeDistance,
    };

    static bool IsMelee(MissionTask task) => task.RequiredGunId is WeaponIds.Knife or WeaponIds.Axe;

    /// <summary>Gets the guns, upgrades and supplies that the mission needs, and starts it.</summary>
    static void FulfilInMenu(Mission mission)
    {
        var record = DataManager.Instance!.GameData;
        foreach (var task in mission.MissionTasks)
        {
            if (task.RequiredGunId >= 0) record.OwnedGuns.Add(task.RequiredGunId);
            if (task.Goal == MissionGoal.GunUpgrade) record.UpgradeLevel.AddOrUpdate(task.RequiredGunId, (int)task.Value);
        }
        foreach (var supply in Supplies.Current.All) supply.Add(Stock);
        MissionsManager.Instance!.LoadMissionDataToCurrentMissionOfId(mission.MissionId);
        EquipGun();
    }

    static void EquipGun()
    {
        if (MissionsManager.Instance!.FindOpenTask(static task => task.NeedsEquippedGun) is { } task)
            GunShop.Instance!.EquipForMission(task.RequiredGunId);
    }

    /// <summary>Does what bots don't do by themselves: uses supplies, and draws the weapon that a task needs.</summary>
    static void Pursue(PlayerManager player, MissionsManager missions)
    {
        if (SkillFor(missions) is var skill && skill != PlayerSpawner.LocalPlayerSkill)
        {
            PlayerSpawner.LocalPlayerSkill = skill;
            BrainOf(player).Enabled = false;
            player.Object.Attach(new BotBrain(skill));
        }
        if (!player.IsAlive() || !player.Life.CanUseWeapons) return;
        if (missions.FindOpenTask(static task => task.Rule.Counts == Deed.Use) is { } use)
        {
            var supply = Supplies.Current.Of(use.RequiredGunId)!;
            if (supply != Supplies.Current.Medkits) supply.Use();
            else if (player.PlayerHealth.HealthPercent <= GameBalance.MedkitHealthLimit && supply.Use()) player.PlayerHealth.UseMedKit();
        }
        if (missions.FindOpenTask(static task => task.Rule.Counts == Deed.Kill && task.RequiredGunId >= 0) is not { } kill
            || BrainOf(player) is not { SeesTarget: true, Target: { } target }) return;
        if (!IsMelee(kill) || Vector3.Distance(target.Object.Position, player.Object.Position) < DrawDistance)
            player.WeaponManager.RequestWeapon(kill.RequiredGunId);
    }

    static BotBrain BrainOf(PlayerManager player) => player.Object.Components.OfType<BotBrain>().Last();
}
