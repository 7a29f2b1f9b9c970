/*
 * Tests a record that several computers of one player write in turn, and the ranks drawn from it.
 * A computer sends values based on the state it last heard of. If another one has written since,
 * the server refuses the message and answers with the newer values, on which the computer has to
 * build its next attempt. Tests that need a lost or late message build it with Change and send it
 * with Tell, while Save does the usual round.
 */
using Network.Service;

namespace Tests;

public sealed class RecordTests : ServerTest
{
    async Task<(Somebody First, Somebody Second)> TwoComputers()
    {
        var first = await Come("Ann");
        var second = await Come(code: await first.Line.Ask<string>("POST", "/code"));
        // An empty save brings the second computer up to date, so that a later refusal is due to
        // what the test itself writes.
        await second.Save();
        return (first, second);
    }

    [Fact]
    public async Task A_computer_builds_on_what_the_other_has_written_or_hears_of_it()
    {
        var (first, second) = await TwoComputers();
        Assert.True((await first.Save(("cash", "150"))).IsTaken);
        // The second computer has not heard of the 150 yet, so its message rests on an old state.
        var late = second.Change(("cash", "130"), ("gold", "7"));
        var refused = await second.Tell(late);
        Assert.False(refused.IsTaken);
        // Gold is missing from the answer: the message is refused as a whole, and the next save
        // has to send gold again.
        Assert.Equal("150", Assert.Single(refused.Values).Value);
        Assert.True((await second.Save(("cash", "180"), ("gold", "7"))).IsTaken);
        Assert.Equal([("cash", "180"), ("gold", "7")], (await first.Save()).Values.OrderBy(v => v.Key).Select(v => (v.Key, v.Value)));
    }

    [Fact]
    public async Task What_is_told_again_because_its_answer_was_lost_counts_once()
    {
        var (first, second) = await TwoComputers();
        var sent = first.Change(("cash", "150"));
        await first.Tell(sent);                                    // the answer is lost
        await second.Save();
        Assert.True((await second.Save(("cash", "180"))).IsTaken);
        // The same message arrives after the record has moved on from 150 to 180. It must be
        // recognized as already taken, neither refused as outdated nor written again over the 180.
        var again = await first.Tell(sent);
        Assert.True(again.IsTaken);
        Assert.Equal("180", Assert.Single(again.Values).Value);    // and nothing of the 180 is gone
    }

    [Fact]
    public async Task Many_computers_at_once_lose_nothing()
    {
        var first = await Come("Ann");
        await first.Save(("cash", "0"));
        var all = new List<Somebody> { first };
        for (int i = 0; i < 3; i++) all.Add(await Come(code: await first.Line.Ask<string>("POST", "/code")));
        await Task.WhenAll(all.Select(computer => Task.Run(async () =>
        {
            int cash = 0;
            for (int earned = 0; earned < 25;)
            {
                // Cash counts as earned once the server takes it. After a refusal the loop adopts
                // the other computer's value and tries one more than that, for example 8 after
                // hearing of 7, so no step is overwritten.
                var answer = await computer.Save(("cash", $"{cash + 1}"));
                if (answer.IsTaken) (earned, cash) = (earned + 1, cash + 1);
                else if (answer.Values.TryGetValue("cash", out string? theirs)) cash = int.Parse(theirs);
            }
        })));
        // Since = 0 asks for the values from the beginning, so cash is included even if this
        // computer knows it already. Four computers earn 25 each, which makes 100.
        Assert.Equal("100", (await first.Tell(first.Change() with { Since = 0 })).Values["cash"]);
    }

    [Fact]
    public async Task Ranks_come_from_the_records_and_nobody_rises_faster_than_one_can_fight()
    {
        var (ann, ben, cleo) = (await Come("Ann", 150, country: 4), await Come("Ben", 100, country: 4),
            await Come("Cleo", 2_000_000_000, country: 9));
        await ben.Save(("kill", "2000000000"));
        var world = await ben.Line.Ask<RankTable>("GET", "/ranks/world");
        Assert.Equal(["Cleo", "Ann", "Ben"], world.Best.Select(r => r.Name));
        Assert.Equal(3, world.Own);
        // The claimed 2,000,000,000 kills raise Ben by 40 at most, so he stays behind Ann's 150.
        Assert.InRange(world.Score, 100, 140);
        await ann.Line.Ask<FriendAnswer>("POST", "/friends", new FriendName($"{ben.Number}"));
        var letter = (await ben.Hear(n => n.Letters.Count == 1)).Letters[0];
        await ben.Line.Tell("POST", $"/letters/{letter.Id}", new LetterAnswer(true));
        Assert.Equal(["Ann", "Ben"], (await ann.Line.Ask<RankTable>("GET", "/ranks/friends")).Best.Select(r => r.Name));
        await ann.Line.Tell("POST", "/ranks/countries", new TeamWins(2));
        await ben.Line.Tell("POST", "/ranks/countries", new TeamWins(1));
        await cleo.Line.Tell("POST", "/ranks/countries", new TeamWins(2));
        Assert.Equal(System.Net.HttpStatusCode.TooManyRequests, (await Assert.ThrowsAsync<ServiceException>(
            () => cleo.Line.Tell("POST", "/ranks/countries", new TeamWins(Limits.MostTeamWins)))).Status);
        var countries = await cleo.Line.Ask<RankTable>("GET", "/ranks/countries");
        Assert.Equal([4, 9], countries.Best.Select(r => r.Country));
        // Country 9 is second with Cleo's first 2 wins; the refused request has added nothing.
        Assert.Equal((2, 2), (countries.Own, countries.Score));
    }
}
