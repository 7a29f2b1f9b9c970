using Network.Service;

namespace Tests.Accounts;

/// <summary>Accounts of a server without a network: keys, codes, progress and gifts, with the rules of the real server.</summary>
/// <param name="isBroken">Whether it sometimes sends progress that is impossible.</param>
sealed class SimulatedServer(string place, bool isBroken = false)
{
    sealed record State(Dictionary<string, string> Players, Dictionary<string, string> Codes, Dictionary<string, Progress> Progress,
        Dictionary<(string Player, long Id), int> Gifts)
    {
        public State Copy() => new(new(Players), new(Codes), Progress.ToDictionary(static p => p.Key,
            static p => new Progress { Entries = new(p.Value.Entries) }), new(Gifts));
    }

    State now = new([], [], [], []), backup = new([], [], [], []);
    int players;

    public string Place => place;
    public void Backup() => backup = now.Copy();
    public void Restore() => now = backup.Copy();

    /// <summary>The player with this key; null if the server refuses.</summary>
    public string? SignIn(string key, bool begins, string code = "")
    {
        if (code != "")
        {
            if (now.Players.ContainsKey(key) || !now.Codes.Remove(code, out string? owner) || !now.Progress.ContainsKey(owner)) return null;
            return now.Players[key] = owner;
        }
        if (now.Players.TryGetValue(key, out string? known)) return known;
        if (!begins) return null;
        string player = $"{place}-player-{++players:000000}";
        now.Progress[player] = new();
        return now.Players[key] = player;
    }

    public string Code(string player, Random random)
    {
        string code = $"{random.NextInt64()}";
        now.Codes[code] = player;
        return code;
    }

    /// <summary>All progress of the player; null if the account was deleted.</summary>
    public Dictionary<string, ProgressEntry>? Exchange(string player, Dictionary<string, ProgressEntry> sent)
    {
        if (!now.Progress.TryGetValue(player, out var progress)) return null;
        if (!Progress.IsValid(sent)) throw new InvalidOperationException("A game has sent progress that the server rejects.");
        progress.Merge(sent);
        return new(progress.Entries);
    }

    public void Delete(string player)
    {
        now.Progress.Remove(player);
        foreach (var (key, owner) in now.Players.ToArray()) if (owner == player) now.Players.Remove(key);
    }

    public void Give(string player, long id, int diamonds) => now.Gifts[(player, id)] = diamonds;
    public (long Id, int Diamonds)[] GiftsOf(string player) =>
        [.. now.Gifts.Where(g => g.Key.Player == player).Select(static g => (g.Key.Id, g.Value))];
    public void TakeGift(string player, long id) => now.Gifts.Remove((player, id));

    public IEnumerable<Progress> AllProgress => now.Progress.Values;

    /// <summary>
    /// The answer as it arrives. A broken server changes counts of the receiving device, or sends entries that nobody can have.
    /// </summary>
    public Dictionary<string, ProgressEntry> Answer(Dictionary<string, ProgressEntry> saved, Random random, string device)
    {
        if (!isBroken || random.Next(2) == 0) return saved;
        bool isKnown = saved.Keys.Any(key => Progress.DeviceOf(key) == device);
        var (key, entry) = random.Next(isKnown ? 6 : 4) switch
        {
            0 => ("kill+x", new ProgressEntry(Progress.HighestRank + 1)),
            1 => ("name", new(-1, "Eve")),
            2 => ("everything", new(1)),
            3 => ("dia-x", new(Progress.HighestRank)),
            4 => ($"kill+{device}", new(Progress.HighestRank)),
            _ => ($"dia-{device}", new(5000)),
        };
        return new(saved) { [key] = entry };
    }
}
