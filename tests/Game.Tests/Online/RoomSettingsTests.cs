using Game.Core;
using Game.Match;
using Game.Modes;
using Network;

namespace Tests;

/// <summary>The opener of a room chooses settings with which nobody could play. All members replace them alike.</summary>
public sealed class RoomSettingsTests : LobbyTest
{
    [Theory]
    [InlineData(RoomKeys.RoundTime, "1"), InlineData(RoomKeys.RoundTime, "-2147483648"), InlineData(RoomKeys.RoundTime, "2147483647")]
    [InlineData(RoomKeys.RoundTime, "x"), InlineData(RoomKeys.Mode, "x"), InlineData(RoomKeys.RoundsHere, "2147483647")]
    [InlineData(RoomKeys.Settings, "x"), InlineData(RoomKeys.Settings, """{"korridName":"RuinKorrid","freezeTime":60,"noOfBots":99999}""")]
    [InlineData(RoomKeys.Settings, """{"korridName":"RuinKorrid","freezeTime":-99999,"noOfBots":-99999}""")]
    public void A_match_begins_with_any_settings(string key, string value)
    {
        var opener = Join("Ann");
        Choose(opener, "RuinKorrid");
        Join("Ben");
        opener.Connection.Link.SetRoomProperty(key, value);
        opener.StartMatch();
        Play(20);
        foreach (int world in (int[])[0, 1])
        {
            var settings = In(world, static () => MatchSettings.Current);
            Assert.Equal((true, true), (settings.RoundSeconds is >= 60 and <= 3600, settings.BotCount is >= 0 and <= 7));
            Assert.True(In(world, static () => GameManager.Instance!.SecondsPlayed > GameManager.WeaponsDelay));
        }
    }

    [Fact]
    public void In_quick_play_nobody_is_left_alone_without_bots()
    {
        var opener = Join("Ann");
        Choose(opener, "RuinKorrid", bots: 0);
        opener.Connection.Link.SetRoomProperty(RoomKeys.RoundsHere, "1");
        opener.StartMatch();
        Join("Ben");
        Play(1);
        opener.StartMatch();
        Play(15);
        Assert.Equal(8, In(1, static () => GameManager.Instance!.Players.Count));
    }

    /// <summary>Values in the player's own folder only apply to matches against bots.</summary>
    [Fact]
    public void Quick_play_ignores_the_players_own_values()
    {
        Join("Ann");
        In(0, () =>
        {
            Game.Services.OnlineServices.Rooms = new SimulatedRooms(net);
            GameValues.ApplyFile(new("values.json", """{ "quickPlayRoundTime": 1 }"""));
            return Game.Online.OnlinePlay.Quick();
        });
        Assert.Equal(600, In(0, static () => MatchSettings.Current.RoundSeconds));
    }
}
