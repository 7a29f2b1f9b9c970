using Game.Bots;
using Game.Core;
using Game.Core.Tables;
using Game.Match;
using Game.Modes;

namespace Benchmarks;

/// <summary>
/// Kills a round of an average player with each gun, without and with all upgrades. Run it after changing weapons. Ids after "guns" select
/// some of them. The figures are exact to about one kill.
/// </summary>
static class GunsBench
{
    const int Rounds = 4, RoundSeconds = 300, Threads = 3;

    static readonly string[] arenas = ArenaPlan.Names;

    public static void Run()
    {
        int[] chosen = [.. Environment.GetCommandLineArgs().Select(static word => int.TryParse(word, out int id) ? id : -1)];
        var guns = WeaponTable.Instance.All.Where(gun => gun.WeaponCategory is WeaponCategory.Primary or WeaponCategory.PremiumPrimary
            && (chosen.Max() < 0 || chosen.Contains(gun.WeaponId)));
        foreach (var gun in guns)
        {
            string upgraded = gun.Upgrades.Length == 0 ? "" : $", {Kills(gun.WeaponId, gun.Upgrades.Length - 1):0.0} fully upgraded";
            Console.WriteLine($"{gun.WeaponId,2} {gun.Name,-11} {gun.UnlockPrice,6} cash: {Kills(gun.WeaponId, -1):0.0} kills{upgraded}");
        }
    }

    static float Kills(int gun, int level)
    {
        int kills = 0;
        Parallel.For(0, arenas.Length, new() { MaxDegreeOfParallelism = Threads },
            i => Interlocked.Add(ref kills, Play(gun, level, arenas[i], seed: i + 1)));
        return kills / (float)(arenas.Length * Rounds);
    }

    static int Play(int gun, int level, string arena, int seed)
    {
        int kills = 0;
        var world = Matches.Begin(seed, "DeathMatch", RoundSeconds, arena, () =>
        {
            PlayerSpawner.LocalPlayerSkill = BotSkill.Average;
            PlayerSpawner.SetTestGun(gun);
            if (level >= 0) DataManager.Instance!.GameData.UpgradeLevel.AddOrUpdate(gun, level);
        });
        world.Drawing.HasRenderer = false;
        using var visit = world.Enter();
        world.RunUntil(static () => GameManager.Instance is { LocalPlayer: not null });
        var match = GameManager.Instance!;
        match.RoundEnded += _ => kills += match.LocalPlayer!.Score.Kills;
        for (int round = 0; round < Rounds; round++)
        {
            world.RunUntil(() => match.IsBetweenRounds, RoundSeconds + 60);
            world.RunUntil(() => !match.IsBetweenRounds, 60);
        }
        return kills;
    }
}
