using Engine;
using Game.Core;
using Game.Core.Tables;
using Network.Service;

namespace Game.Services.Server;

/// <summary>Loads rankings from the server. The country ranking is cached for days.</summary>
sealed class RankReader(ServiceConnection connection) : IRanks
{
    const string Unreported = "teamRoundsWon";
    bool isReporting;

    public async void AddTeamWin()
    {
        var preferences = World.Current.Storage.Preferences;
        preferences.Set(Unreported, preferences.Int(Unreported) + 1);
        await Report();
    }

    async Task Report()
    {
        var preferences = World.Current.Storage.Preferences;
        int rounds = Math.Min(preferences.Int(Unreported), Limits.MaxTeamWins);
        if (rounds == 0 || isReporting || connection.State != OnlineState.SignedIn) return;
        isReporting = true;
        try
        {
            await connection.Request("POST", "/ranks/countries", new TeamWins(rounds));
            preferences.Set(Unreported, preferences.Int(Unreported) - rounds);
        }
        catch (ServiceException) { }                              // reported later
        isReporting = false;
    }

    public async Task<RankList?> Read(RankKind kind)
    {
        if (connection.State != OnlineState.SignedIn) return null;
        if (kind == RankKind.Countries) await Report();
        try
        {
            var table = await connection.Request<RankTable>("GET", $"/ranks/{kind.ToString().ToLowerInvariant()}");
            var data = DataManager.Instance!;
            bool IsMine(RankEntry row) => kind == RankKind.Countries ? row.Country == data.GameData.CountryId : row.Player == connection.Id;
            // The server also counts countries that only modified or newer games know.
            var best = kind != RankKind.Countries ? table.Best
                : table.Best.FindAll(static row => CountryTable.Instance.Contains(row.Country));
            int RankOf(long score) => best.Count(other => other.Score > score) + 1;
            RankRow[] rows = [.. best.Select(row => new RankRow(RankOf(row.Score), row.Name, row.Country, (int)row.Score, IsMine(row),
                Outfit.Read(row.Outfit)))];
            // The server learns of a new country only a few seconds after the player has chosen it.
            return new(rows, kind == RankKind.Countries ? Array.Find(rows, static row => row.IsMine)?.Rank ?? 0 : table.Own);
        }
        catch (ServiceException) { return null; }
    }
}
