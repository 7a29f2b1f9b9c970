using Engine;
using Game.Bots;
using Game.Core;
using Game.Core.Tables;
using Game.Match;
using Game.Modes;
using Game.Online;
using Game.Player;
using Game.Weapons.Guns;
using Network;

namespace Benchmarks;

/// <summary>
/// Kills with each gun for sale, compared with the first free one. Run it after changing weapons. In each match, four average players keep
/// one gun each, aim through its sight and fight from a distance that suits it, against each other and against bots. Ids after "guns"
/// select some guns, "upgraded" gives all of them all upgrades.
/// </summary>
static class GunsBench
{
    const int Measured = 4, MatchesPerGun = 20, RoundSeconds = 600, Threads = 3;

    /// <summary>Distance at which shots miss the point of aim by at most 0.2 units, but never closer than this.</summary>
    const float MaxMiss = .2f, MinDistance = 7;

    /// <summary>How long a player fires without a pause, and stays dead.</summary>
    const float BurstSeconds = 1.1f, RespawnSeconds = 5;

    static readonly string[] arenas = ArenaPlan.Names;

    public static void Run()
    {
        string[] words = Environment.GetCommandLineArgs();
        int[] chosen = [.. words.Where(static word => int.TryParse(word, out _)).Select(int.Parse)];
        var free = WeaponTable.Instance.Get(WeaponIds.StartingPrimary);
        WeaponData[] guns = [.. WeaponTable.Instance.All.Where(gun => chosen.Length > 0 ? chosen.Contains(gun.WeaponId)
            : gun.WeaponCategory == WeaponCategory.Primary && gun != free)];
        var kills = guns.Append(free).ToDictionary(static gun => gun, static _ => new Spread());
        var matches = Enumerable.Range(0, MatchesPerGun).SelectMany(seed => Shuffled(guns, seed)).Chunk(Measured - 1).ToList();
        Parallel.For(0, matches.Count, new() { MaxDegreeOfParallelism = Threads },
            i => Play([free, .. matches[i]], words.Contains("upgraded"), arenas[i % arenas.Length], seed: i + 1, kills));

        var (baseline, error) = (kills[free].Mean, kills[free].StandardError);
        Console.WriteLine($"{free.Name}: {baseline:0.0} ± {error:0.0} kills in {RoundSeconds / 60} minutes");
        foreach (var gun in guns)
        {
            double ratio = kills[gun].Mean / baseline;
            double ratioError = ratio * Math.Sqrt(Math.Pow(kills[gun].StandardError / kills[gun].Mean, 2) + Math.Pow(error / baseline, 2));
            Console.WriteLine($"{gun.WeaponId,2} {gun.Name,-11} {gun.UnlockPrice,6} cash: "
                + $"{100 * (ratio - 1),4:+0;-0} % ± {100 * ratioError:0}");
        }
    }

    static WeaponData[] Shuffled(WeaponData[] guns, int seed)
    {
        WeaponData[] order = [.. guns];
        new Random(seed).Shuffle(order);
        return order;
    }

    static void Play(WeaponData[] guns, bool isUpgraded, string arena, int seed, Dictionary<WeaponData, Spread> kills)
    {
        var world = Matches.Begin(seed, "DeathMatch", RoundSeconds, arena, static () => PlayerSpawner.LocalPlayerSkill = BotSkill.Average,
            bots: MatchLimits.MaxBots - Measured);
        world.Drawing.HasRenderer = false;
        using var visit = world.Enter();
        world.RunUntil(static () => GameManager.Instance is { LocalPlayer: not null });
        int[] counts = new int[guns.Length];
        for (int i = 0; i < guns.Length; i++)
        {
            var (seat, gun) = (i, guns[i]);
            Add(gun, isUpgraded, ObjectId.Of(1, 100 + i)).KilledEnemy +=
                (_, weapon, _) => { if (weapon == gun.WeaponId) counts[seat]++; };
        }
        world.RunUntil(static () => GameManager.Instance!.IsBetweenRounds, RoundSeconds + 60);
        lock (kills) for (int i = 0; i < guns.Length; i++) kills[guns[i]].Add(counts[i]);
    }

    /// <summary>Adds a player with the health of a person, who respawns and feels recoil like the local player.</summary>
    static PlayerManager Add(WeaponData weapon, bool isUpgraded, int id)
    {
        var world = World.Current;
        var info = new PlayerSpawnInfo(id, new(1, 1), () => (weapon.WeaponId, WeaponIds.StartingSecondary))
            { AutomatedBy = SkillFor(weapon), UpgradeLevelOf = gun => isUpgraded ? WeaponTable.Instance.Get(gun).Upgrades.Length - 1 : -1 };
        var player = PlayerFactory.Create(info, GameManager.Instance!.SpawnPointOfRound(id, team: 0));
        world.Add(player.Object);
        player.PlayerId.PlayerName = weapon.Name;
        player.Life.Died += () => world.Coroutines.After(RespawnSeconds, player.Life.Respawn);
        var gun = player.Find<Gun>()!;
        gun.AimInput = true;
        gun.Fired += () => { if (!player.IsLocalPlayer()) player.PlayerRotation.AddRecoil(gun.Recoil); };
        return player;
    }

    static BotSkill SkillFor(WeaponData gun) => BotSkill.Average with
    {
        KeepsGun = true,
        Distance = Math.Clamp(MaxMiss / gun.DefaultParameters.AimSpread, MinDistance, BotSkill.Average.Distance),
        Burst = Math.Max(BotSkill.Average.Burst, (int)(BurstSeconds / gun.DefaultParameters.FireSeconds)),
    };
}
