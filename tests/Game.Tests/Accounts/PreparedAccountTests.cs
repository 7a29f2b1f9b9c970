using System.Text.Json;
using Engine;
using Game.Core;
using Game.Core.Saved;
using Network.Service;

namespace Tests.Accounts;

/// <summary>
/// Accounts that strangers prepare with everything that a server accepts, and give away by code. Whatever a player merges, servers must
/// still accept their progress, or the player would be locked out of all of them. ZANTORIX_SEEDS=FROM-TO selects the runs.
/// </summary>
public sealed class PreparedAccountTests : RecordTest
{
    static readonly string[] names = ["cash", "gold", "dia", "kill", "xp", "gp", "ul", "uGn", "wc", "missions", "pItems", "lvl", "lgdt"];

    /// <summary>Random progress that a server has accepted: counts, long keys, high ranks, old texts, or very much of all.</summary>
    static Dictionary<string, ProgressEntry> Prepare(Random random, string device)
    {
        var made = new Progress { Entries = { [$"kill+{device}"] = new(random.Next(1, 500)) } };
        int count = random.Next(4) == 0 ? 9000 : random.Next(1, 60);
        for (int i = 0; i < count; i++)
        {
            string key = random.Next(6) switch
            {
                0 => $"{Name()}{(random.Next(2) == 0 ? '+' : '-')}{device}",
                1 => $"{Name()}+gift:{i}",
                2 => $"{Name()}+gift:{Letters(random.Next(60))}",
                3 => $"{Name()}-even:{Letters(random.Next(5))};{device}",
                4 => $"{Name()}{random.Next(99)}",
                _ => $"old:{Letters(random.Next(12))}",
            };
            string? text = key.StartsWith("old:") ? string.Join('\n', Enumerable.Range(0, random.Next(9)).Select(_ => OldLine())) : null;
            var entry = new ProgressEntry(random.Next(5) == 0 ? Progress.HighestRank : random.Next(1000), text);
            if (Progress.IsValid(new Dictionary<string, ProgressEntry> { [key] = entry })) made.Set(key, entry);
        }
        while (SizeOf(made) > Limits.MaxProgressBytes)
            foreach (string key in made.Entries.Keys.TakeLast(100).ToArray()) made.Entries.Remove(key);
        return made.Entries;

        string Letters(int length) => new([.. Enumerable.Range(0, length).Select(_ => (char)random.Next('a', 'z' + 1))]);
        string Name() => names[random.Next(names.Length)];
        string OldLine() => Name() + (random.Next(2) == 0 ? "" : Letters(60)) + '=' + random.Next(4) switch
        {
            0 => "é,+:1:2;*-7",
            1 => "-5",
            2 => $"{long.MaxValue}",
            _ => string.Join(',', Enumerable.Range(0, random.Next(900))),
        };
    }

    static int SizeOf(Progress progress) =>
        JsonSerializer.Serialize(progress.Entries, ServiceJson.Default.DictionaryStringProgressEntry).Length;

    [Fact]
    public void Servers_accept_the_progress_after_any_merge()
    {
        foreach (int seed in Seeds.Range(0, 9))
        {
            using var thread = new World().Enter();
            var (random, data) = (new Random(seed), World.Current.Add("data").Attach(new DataManager()));
            data.GameData.Kills = 40;
            data.SaveGameData();
            var own = data.Players.Active;
            for (int i = 0; i < 4; i++)
            {
                var theirs = Prepare(random, $"device{i}");
                if (!SyncedProgress.IsPossible(theirs)) continue;
                var account = data.Accounts.Add($"server{i}", "key", isLinked: true);
                data.Accounts.SignIn(data.Players.Active, account, $"player{i}", i, theirs);
                if (random.Next(2) == 0) data.Accounts.SignIn(own, data.Accounts.Add("own", "key"), "own", 9, own.Progress.Entries);
                foreach (var other in data.Players.MergeCandidates.OrderBy(_ => random.Next()).ToArray())
                    if (data.Players.MergeCandidates.Contains(other)) data.Players.MergeWith(other);
                data.SaveGameData();
                var progress = data.Players.All.First(p => p.Progress.SharesHistory(own.Progress)).Progress;
                Assert.True(Progress.IsValid(progress.Entries), $"Seed {seed}: a server rejects the progress.");
                Assert.True(SizeOf(progress) <= Limits.MaxProgressBytes, $"Seed {seed}: {SizeOf(progress)} bytes are too many.");
            }
        }
    }
}
