using Network.Discovery;

namespace Tests;

/// <summary>Games that tell of themselves, heard on the same computer.</summary>
public sealed class DiscoveryTests
{
    /// <summary>Others on this computer may play, or run these tests: their games are heard too.</summary>
    static readonly string mark = $" {Environment.ProcessId}";

    static readonly BroadcastData ann = new("Ann, the first" + mark, 8, "DeathMatch", "RuinKorrid", 7, 1);

    static FoundGame[] Own(BroadcastReceiver ear) => [.. ear.Games.Where(static g => g.Data.GameName.EndsWith(mark))];

    static bool Until(BroadcastReceiver ear, Func<bool> done)
    {
        for (int i = 0; i < 1000 && !done(); i++)
        {
            ear.Poll();
            Thread.Sleep(5);
        }
        return done();
    }

    [Fact]
    public void Games_are_listed_as_they_are_now_and_go_with_their_voice()
    {
        using BroadcastReceiver ear = new(), another = new();
        using var first = new BroadcastSender(5001, ann, staysHere: true);
        using (new BroadcastSender(5002, ann with { GameName = "Ben" + mark }, staysHere: true))
            Assert.True(Until(ear, () => Own(ear).Length == 2));
        Assert.Equal([$"Ann  the first{mark} 5001", $"Ben{mark} 5002"], Own(ear).Select(static g => $"{g.Data.GameName} {g.Address.Port}").Order());
        first.Tell(ann with { AvailablePlayerCount = 3 });
        Assert.True(Until(ear, () => Own(ear).Any(static g => g.Data.AvailablePlayerCount == 3)));
        Assert.True(Until(ear, () => Own(ear).Length == 1));
        Assert.True(Until(another, () => Own(another).Length == 1));
    }

    [Theory]
    [InlineData("Ann,8,DeathMatch,RuinKorrid,7"), InlineData("Ann,x,DeathMatch,RuinKorrid,7,1"), InlineData("Ann,8,DeathMatch,RuinKorrid,-7,1"), InlineData("")]
    public void What_is_no_game_is_not_listed(string text) => Assert.Null(BroadcastData.DeserializeBroadcastData(text));
}
