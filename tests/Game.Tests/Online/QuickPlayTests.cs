using Engine;
using Engine.Interface;
using Game.Core;
using Game.Match;
using Game.Menu;
using Game.Modes;
using Game.Online;
using Game.Services;
using Network;

namespace Tests;

/// <summary>Finding a match online, and the changes of arena and match that follow.</summary>
public sealed class QuickPlayTests : LobbyTest
{
    /// <summary>The player cancels the search, and hosts a match before the server answers.</summary>
    [Fact]
    public void A_cancelled_search_does_not_close_the_next_room()
    {
        var own = Join("Ann");
        In(0, () =>
        {
            OnlineServices.Rooms = new SimulatedRooms(net);
            return OnlinePlay.Quick(stillWanted: static () => false);
        });
        Play(7);
        Assert.Equal(own, In(0, static () => RoomMembership.Instance));
    }

    /// <summary>The player creates a room, and joins a match on the local network before the server answers.</summary>
    [Fact]
    public void A_late_answer_does_not_replace_a_newer_room()
    {
        Join("Ann");
        var answer = new TaskCompletionSource();
        RoomMembership? newer = null;
        worlds[0].Post(() =>
        {
            OnlineServices.Rooms = new SimulatedRooms(net) { Answer = answer.Task };
            _ = OnlinePlay.Open(forFriends: false);
            newer = RoomMembership.Join(net.Join(), isLocal: true);
        });
        Play(.1f);
        answer.SetResult();
        Play(1);
        Assert.Equal(newer, In(0, static () => RoomMembership.Instance));
    }

    /// <summary>The game searches again when quick play is interrupted. The player cancels that, and joins another room.</summary>
    [Fact]
    public void A_search_that_fails_after_it_was_cancelled_does_not_end_the_next_room()
    {
        Join("Ann");
        var rooms = new SimulatedRooms(net);
        var answer = new TaskCompletionSource();
        bool isWanted = true;
        worlds[0].Post(() =>
        {
            OnlineServices.Rooms = rooms;
            _ = OnlinePlay.Quick(() => isWanted);
        });
        Play(1);
        worlds[0].Post(() =>
        {
            (rooms.Answer, rooms.Problem) = (answer.Task, Terms.NoServer);
            ((IRoomListener)Connection.Instance!).Closed(CloseReason.ConnectionLost);
            isWanted = false;
            RoomMembership.Join(net.Join(), isLocal: true);
        });
        Play(1);
        answer.SetResult();
        Play(1);
        Assert.Null(In(0, static () => RoomMembership.LastEnding));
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
