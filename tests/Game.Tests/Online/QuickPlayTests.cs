using Engine;
using Engine.Interface;
using Game.Core;
using Game.Match;
using Game.Menu;
using Game.Menu.Friends;
using Game.Menu.Play;
using Game.Modes;
using Game.Online;
using Game.Services;
using Network;

namespace Tests;

/// <summary>Finding a match online, and the changes of arena and match that follow.</summary>
public sealed class QuickPlayTests : LobbyTest
{
    public enum Choice { Bots, LocalMatch, Leave }

    /// <summary>A player in a lobby has accepted an invitation, or the game searches again after an interruption of quick play.</summary>
    [Theory]
    [InlineData(Choice.Bots, false), InlineData(Choice.LocalMatch, false), InlineData(Choice.Leave, false)]
    [InlineData(Choice.Bots, true), InlineData(Choice.LocalMatch, true), InlineData(Choice.Leave, true)]
    public void A_late_answer_changes_nothing_after_the_player_has_chosen_something_else(Choice choice, bool searchesAgain)
    {
        foreach (string problem in (string[])["", Terms.NoServer])
        {
            worlds.Clear();
            Join("Ann");
            var rooms = new SimulatedRooms(net);
            var answer = new TaskCompletionSource();
            worlds[0].Post(() =>
            {
                OnlineServices.Rooms = rooms;
                _ = OnlinePlay.Quick();
            });
            Play(1);
            worlds[0].Post(() =>
            {
                (rooms.Answer, rooms.Problem) = (answer.Task, problem);
                if (searchesAgain) ((IRoomListener)Connection.Instance!).Closed(CloseReason.ConnectionLost);
                else FriendsPanel.Join("room", RoomNavigation.ShowError);
            });
            Play(.5f);
            worlds[0].Post(() =>
            {
                if (choice == Choice.Bots) MainMenuManager.Instance!.StartBattle();
                else if (choice == Choice.LocalMatch) RoomMembership.Join(net.Join(), isLocal: true);
                else ((Button)new Screen(worlds[0]).Find("Leave")!).Click();
            });
            Play(2);
            (RoomMembership?, string, bool) Now() =>
                In(0, static () => (RoomMembership.Instance, World.Current.ActiveScene, MainMenuManager.Instance!.HasWindow));
            var chosen = Now();
            answer.SetResult();
            Play(2);
            Assert.Equal(chosen, Now());
        }
    }

    /// <summary>The first time in the menu, the second time in the arena before its round has begun.</summary>
    [Fact]
    public void Quick_play_searches_again_after_each_interruption()
    {
        Join("Ann");
        void Interrupt() => worlds[0].Post(static () => ((IRoomListener)Connection.Instance!).Closed(CloseReason.ConnectionLost));
        worlds[0].Post(() =>
        {
            OnlineServices.Rooms = new SimulatedRooms(net);
            _ = OnlinePlay.Quick();
        });
        Play(1);
        Interrupt();
        Play(1);
        Choose(In(0, static () => RoomMembership.Instance!), "RuinKorrid");
        net.Room!.SetPhase(Phase.Match);
        while (In(0, static () => World.Current.ActiveScene) == MenuScene.Name) Play(World.PhysicsStep);
        Interrupt();
        Play(1);
        Assert.NotNull(In(0, static () => RoomMembership.Instance));
    }

    /// <summary>Two players finish two rounds, after which quick play changes the arena.</summary>
    void PlayLastRoundInArena()
    {
        var first = Join("Ann");
        Choose(first, "RuinKorrid", bots: 7);
        first.Connection.Link.SetRoomProperty(RoomKeys.RoundsHere, "1");
        Join("Ben");
        first.StartMatch();
        Play(12);
        for (int i = 0; i < 3; i++)
        {
            MultiDeviceTest.EndPhase(worlds);
            Play(i < 2 ? 2 : 0);
        }
    }

    [Fact]
    public void Quick_play_moves_all_players_to_the_next_arena()
    {
        PlayLastRoundInArena();
        Play(GameBalance.IntermissionSeconds + 8);
        string arena = In(0, static () => GameManager.Instance!.Plan.Name);
        Assert.NotEqual("RuinKorrid", arena);
        Assert.Equal(arena, In(1, static () => GameManager.Instance!.Plan.Name));
        Assert.Equal((2, 0), In(1, static () => (RoomMembership.Instance!.Room.Match, GameManager.Instance!.RoundsPlayed)));
        Assert.Equal(8, Fighters(0).Split(", ").Length);
        Assert.Equal(Fighters(0), Fighters(1));
    }

    [Fact]
    public void Players_who_have_pressed_Leave_are_not_taken_to_the_next_arena()
    {
        PlayLastRoundInArena();
        Play(10);
        worlds[1].Post(() => ((Button)new Screen(worlds[1]).Find("Leave")!).Click());
        Play(1);
        Assert.True(In(1, () => new Screen(worlds[1]).Shows("Double your rewards?")));
        Play(GameBalance.IntermissionSeconds);
        Assert.Equal(MenuScene.Name, Fighters(1));
        Assert.Contains("Ann", Fighters(0));
    }

    [Fact]
    public void A_player_whom_the_server_moves_to_another_match_plays_there()
    {
        net = new(3, new(.04, .02), static () =>
        {
            var room = new Room { HasLobby = false };
            room.Set(RoomKeys.Settings, new MatchSettings { ArenaName = "RuinKorrid", FreezeTime = 1 }.ToJson());
            room.SetPhase(Phase.Match);
            return room;
        });
        Join("Ann");
        var alone = Join("Ben", room: "other");
        Play(30);
        Assert.Equal(("Ann", "Ben"), (Fighters(0), Fighters(1)));
        alone.Connection.Link.SetPhase(Phase.Match);
        Play(8);
        Assert.Equal(("Ann, Ben", "Ann, Ben"), (Fighters(0), Fighters(1)));
    }
}
