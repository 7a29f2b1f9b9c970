/*
 * Checks how a server merges the progress that several devices of one account report, and how it
 * ranks players by it. A further device joins an account by signing in with a code that the first
 * one requests. Saved numbers are running totals of a device, not increments, so an expected sum
 * adds up the highest total of each device.
 */
using System.Net;
using System.Text.Json;
using Network.Service;
using Server;
using Server.Data;

namespace Tests;

public sealed class ProgressStoreTests : ServerTest
{
    [Fact]
    public async Task Totals_of_all_devices_are_added_and_repeated_requests_count_once()
    {
        var first = await SignIn("Ann");
        var second = await SignIn(code: await first.Client.Request<string>("POST", "/code"));
        await first.Save(("cash", "150"));
        await second.Save(("cash", "30"), ("gold", "7"));
        await first.Save(("cash", "150"));                         // the response got lost
        await first.Save(("cash", "120"));                         // a late request
        // A save without values reads the merged record. The first device stays at 150, since the
        // repeated 150 adds nothing and 120 is lower; with 30 from the second this makes 180.
        var saved = await second.Save();
        Assert.Equal((180, 7, "Ann"), (saved.Sums()["cash"], saved.Sums()["gold"], saved.Entries["name"].Text));
    }

    [Fact]
    public async Task Concurrent_requests_of_many_devices_lose_nothing()
    {
        var first = await SignIn("Ann");
        var all = new List<TestPlayer> { first };
        for (int i = 0; i < 3; i++) all.Add(await SignIn(code: await first.Client.Request<string>("POST", "/code")));
        await Task.WhenAll(all.Select(device => Task.Run(async () =>
        {
            for (int cash = 1; cash <= 4; cash++) await device.Save(("cash", $"{cash}"));
        })));
        // Four devices end at a total of 4 each, so the sum is 4 * 4 = 16. Adding up the single
        // requests would give 4 * (1 + 2 + 3 + 4) = 40.
        Assert.Equal(16, (await first.Save()).Sums()["cash"]);
    }

    [Fact]
    public async Task An_account_at_its_size_limit_keeps_its_progress()
    {
        var ann = await SignIn("Ann");
        HttpStatusCode? refused = null;
        // The digit i leads the number in the key, so each round sends 1500 new keys and the
        // account grows. Without a refusal in 8 rounds, refused stays null and the assertion below
        // fails.
        for (int i = 0; i < 8 && refused is null; i++)
            try { await ann.Send(
                Enumerable.Range(0, 1500).ToDictionary(n => $"gold+gift:{i}{n}{new string('x', 20)}", static _ => new ProgressEntry(1))); }
            catch (ServiceException full) { refused = full.Status; }
        Assert.Equal(HttpStatusCode.RequestEntityTooLarge, refused);
        Assert.Equal("Ann", (await ann.Save(("cash", "1"))).Entries["name"].Text);
    }

    [Fact]
    public void An_answer_without_progress_is_an_error() => Assert.Throws<JsonException>(
        static () => JsonSerializer.Deserialize("{\"revision\":1,\"entries\":null}", ServiceJson.Default.ProgressAnswer));

    /// <summary>As described in docs/server.md.</summary>
    [Fact]
    public async Task Players_whom_the_owner_has_removed_from_the_leaderboard_do_not_return()
    {
        var (ann, eve) = (await SignIn("Ann", 150), await SignIn("Eve", 9999));
        // The row is changed directly in the server's database, and the connection is closed again
        // before Eve saves.
        await using (var data = new Database(GameServer.DatabaseOf(Options)))
            await data.Write("UPDATE player SET kills = -1 WHERE number = @Number", new { eve.Number });
        await eve.Save(("kill", "20000"));
        Assert.Equal("Ann", Assert.Single((await ann.Client.Request<RankTable>("GET", "/ranks/world")).Best).Name);
        // The var pattern matches any answer and merely names it, so that two of its properties
        // fit into one comparison.
        Assert.Equal((0, 0), await eve.Client.Request<RankTable>("GET", "/ranks/world") is var hers ? (hers.Own, hers.Score) : default);
    }

    [Fact]
    public async Task Leaderboards_use_progress_and_limit_how_fast_a_score_grows()
    {
        var (ann, ben, cleo) = (await SignIn("Ann", 150, country: 4), await SignIn("Ben", 100, country: 4),
            await SignIn("Cleo", 2_000_000_000, country: 9));
        await ben.Save(("kill", "2000000000"));
        var world = await ben.Client.Request<RankTable>("GET", "/ranks/world");
        Assert.Equal(["Cleo", "Ann", "Ben"], world.Best.Select(r => r.Name));
        Assert.Equal(3, world.Own);
        // Ben reported 2,000,000,000 but may gain at most 40 here. The upper bound lies below
        // Ann's 150, which keeps him third.
        Assert.InRange(world.Score, 100, 140);
        await ann.Client.Request<FriendRequestResult>("POST", "/friends", new FriendName($"{ben.Number}"));
        var message = (await ben.WaitForNews(n => n.Messages.Count == 1)).Messages[0];
        await ben.Client.Request("POST", $"/letters/{message.Id}", new MessageResponse(true));
        Assert.Equal(["Ann", "Ben"], (await ann.Client.Request<RankTable>("GET", "/ranks/friends")).Best.Select(r => r.Name));
        await ann.Client.Request("POST", "/ranks/countries", new TeamWins(2));
        await ben.Client.Request("POST", "/ranks/countries", new TeamWins(1));
        await cleo.Client.Request("POST", "/ranks/countries", new TeamWins(2));
        Assert.Equal(System.Net.HttpStatusCode.TooManyRequests, (await Assert.ThrowsAsync<ServiceException>(
            () => cleo.Client.Request("POST", "/ranks/countries", new TeamWins(Limits.MaxTeamWins)))).Status);
        var countries = await cleo.Client.Request<RankTable>("GET", "/ranks/countries");
        // Country 4 leads with 2 + 1 = 3 wins against 2 of country 9. Cleo's refused request must
        // not count, or her country would be first.
        Assert.Equal([4, 9], countries.Best.Select(r => r.Country));
        Assert.Equal((2, 2), (countries.Own, countries.Score));
    }
}
