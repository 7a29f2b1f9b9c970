using Network;

namespace Tests;

/// <summary>Permissions and state of a room, without a network.</summary>
public sealed class RoomTests
{
    sealed class Ear : MemberConnection, IRoomListener
    {
        public RoomState Sees { get; } = new();
        public List<int> Heard { get; } = [];
        public List<string> Lines { get; } = [];
        public override void Send(ReadOnlySpan<byte> message, bool reliable) => Sees.Receive(message.ToArray(), this);
        public void Received(ReadOnlySpan<byte> message) => Heard.Add(Header.NumberOf(message));
        public void RoomChanged(in RoomMessage news) { if (news.Type == RoomMessageType.Chat) Lines.Add($"{news.Member}: {news.Text}"); }
        public void Closed(CloseReason why) { }
    }

    readonly Room room = new(places: 3);

    Ear Join(Dictionary<string, string>? gives = null)
    {
        var ear = new Ear { JoinDecision = new("") { Properties = gives ?? [] } };
        room.Join(ear);
        return ear;
    }

    bool Ask(Ear who, RoomMessage message) => room.Receive(who, message.ToBytes(), true);

    bool Say(Ear who, int number, int thing, MessageFlags marks = MessageFlags.None)
    {
        byte[] message = new byte[Header.Length];
        Header.Write(message, marks, thing, number);
        return room.Receive(who, message, true);
    }

    void Play(params Ear[] all)
    {
        room.SetPhase(Phase.Lobby);
        room.SetPhase(Phase.Match);
        foreach (var one in all) Assert.True(Ask(one, new(RoomMessageType.Entered, B: (byte)room.State.Match)));
    }

    [Fact]
    public void Members_cannot_impersonate_others()
    {
        Ear host = Join(), guest = Join();
        Play(host, guest);
        Assert.True(Say(guest, 1, ObjectId.Of(guest.Id, 0)));
        Assert.False(Say(guest, 2, ObjectId.Of(host.Id, 0)));
        Assert.False(Say(guest, 3, ObjectId.Shared, MessageFlags.ByHost));
        Assert.False(Say(guest, 4, ObjectId.Of(host.Id, 0), MessageFlags.ByAnyone));
        Assert.False(Ask(guest, new(RoomMessageType.Left, host.Id)));
        Assert.False(Ask(guest, new(RoomMessageType.Set, Key: "arena", Text: "mine")));
        Assert.False(Ask(guest, new(RoomMessageType.Set, host.Id, Key: "name", Text: "Fool")));
        Assert.False(Ask(guest, new(RoomMessageType.Phase, 0, (byte)Phase.Lobby)));
        Assert.True(Say(host, 5, ObjectId.Of(guest.Id, 0), MessageFlags.ByHost));
        Assert.Equal([1], host.Heard);
        Assert.Equal([5], guest.Heard);
        Assert.Equal((0, 7), (host.Rejected, guest.Rejected));
    }

    [Fact]
    public void Late_joiners_receive_the_room_state()
    {
        var first = Join(new() { ["name"] = "Ann" });
        Ask(first, new(RoomMessageType.Set, Key: "arena", Text: "Ruin"));
        Assert.False(Ask(first, new(RoomMessageType.Set, first.Id, Key: "name", Text: "Another"))); // this name was verified
        var gone = Join();
        var second = Join();
        room.Leave(gone);
        Ask(second, new(RoomMessageType.Chat, gone.Id, Text: "hello"));
        var late = Join();
        Assert.True(room.IsFull);
        static string All(RoomState s) =>
            $"{s["arena"]} {s.Phase} {s.Host} " + string.Join(", ", s.Members.Select(m => $"{m.Id} {m.Seat} {m["name"]}"));
        Assert.Equal("Ruin Lobby 1 1 0 Ann, 3 2 , 4 1 ", All(room.State));
        Assert.All([first, second, late], ear => Assert.Equal(All(room.State), All(ear.Sees)));
        Assert.Equal(["3: hello"], first.Lines);                  // the room adds the sender
    }

    [Fact]
    public void Match_messages_reach_only_its_players_and_are_cleared_between_matches()
    {
        Ear host = Join(), guest = Join();
        Play(host, guest);
        Say(host, 1, ObjectId.Shared, MessageFlags.ByHost | MessageFlags.SentToLateJoiners);
        Play(host);
        Say(host, 2, ObjectId.Shared, MessageFlags.ByHost | MessageFlags.SentToLateJoiners);
        Say(host, 3, ObjectId.Shared, MessageFlags.ByHost);
        Assert.False(Say(guest, 4, ObjectId.Of(guest.Id, 0)));    // still loading
        Assert.Equal([1], guest.Heard);
        Assert.True(Ask(guest, new(RoomMessageType.Entered, B: (byte)room.State.Match)));
        Assert.Equal([1, 2], guest.Heard);
        room.Leave(host);
        Assert.True(guest.Sees.IsHost);
    }

    [Fact]
    public void Members_can_not_change_what_others_have_stored()
    {
        Ear host = Join(), guest = Join();
        Play(host, guest);
        int player = ObjectId.Of(guest.Id, 0);
        Say(host, 1, ObjectId.Shared, MessageFlags.ByHost | MessageFlags.SentToLateJoiners);
        Say(guest, 2, player, MessageFlags.SentToLateJoiners);
        Assert.False(Say(guest, 3, ObjectId.Shared, MessageFlags.ByAnyone | MessageFlags.Destroyed));
        Assert.False(Say(host, 3, player, MessageFlags.ByHost | MessageFlags.Destroyed));
        Say(host, 2, player, MessageFlags.ByHost | MessageFlags.SentToLateJoiners);
        var late = Join();
        Ask(late, new(RoomMessageType.Entered, B: (byte)room.State.Match));
        Assert.Equal([1, 2, 2], late.Heard);                      // the clients reject the host's copy
    }

    [Fact]
    public void Match_starts_have_a_cooldown()
    {
        Ear host = Join(), guest = Join();
        Play(host, guest);
        bool StartNext() => Ask(host, new(RoomMessageType.Phase, 0, (byte)Phase.Match, (byte)(guest.Sees.Match + 1)));
        Ask(guest, new(RoomMessageType.Phase, 0, (byte)Phase.Match, 2));
        Assert.False(StartNext());
        Say(host, 1, ObjectId.Shared, MessageFlags.ByHost);       // otherwise, it would be replaced
        room.Update(5000);
        Assert.True(StartNext());
        Assert.Equal(2, guest.Sees.Match);
        Assert.False(StartNext());
    }

    /// <summary>Otherwise a host could end every round before it is decided.</summary>
    [Theory]
    [InlineData(2, 0, false), InlineData(2, 1, true), InlineData(4, 1, false), InlineData(4, 2, true)]
    public void The_next_match_starts_when_the_host_and_most_others_ask(int count, int asking, bool starts)
    {
        var members = Enumerable.Range(0, count).Select(_ => Join()).ToArray();
        Play(members);
        Say(members[0], 1, ObjectId.Shared, MessageFlags.ByHost); // otherwise, it would be replaced
        room.Update(5000);
        foreach (var member in members.Skip(1).Take(asking).Append(members[0]))
            Ask(member, new(RoomMessageType.Phase, 0, (byte)Phase.Match, 2));
        Assert.Equal(starts ? 2 : 1, room.State.Match);
    }

    [Fact]
    public void Changes_of_the_rules_apply_from_the_next_match()
    {
        Ear host = Join(), guest = Join();
        Ask(host, new(RoomMessageType.Set, Key: RoomKeys.Mode, Text: "a"));
        Play(host, guest);
        Ask(host, new(RoomMessageType.Set, Key: RoomKeys.Mode, Text: "b"));
        Assert.Equal(("a", "a"), (guest.Sees[RoomKeys.Mode], Join().Sees[RoomKeys.Mode]));
        room.SetPhase(Phase.Match);
        Assert.Equal("b", guest.Sees[RoomKeys.Mode]);
    }

    /// <summary>Players of quick play never wait.</summary>
    [Fact]
    public void The_host_of_a_room_without_lobby_can_not_stop_the_match()
    {
        var endless = new Room { HasLobby = false };
        var host = new Ear();
        endless.Join(host);
        endless.SetPhase(Phase.Match);
        endless.Update(60_000);
        endless.Receive(host, new RoomMessage(RoomMessageType.Entered, B: 1).ToBytes(), true);
        foreach (var phase in (Phase[])[Phase.Lobby, Phase.Countdown])
            Assert.False(endless.Receive(host, new RoomMessage(RoomMessageType.Phase, 0, (byte)phase, 1).ToBytes(), true));
        Assert.True(endless.Receive(host, new RoomMessage(RoomMessageType.Phase, 0, (byte)Phase.Match, 2).ToBytes(), true));
    }

    [Fact]
    public void Messages_are_rate_limited()
    {
        Ear host = Join(), guest = Join();
        Play(host, guest);
        for (int i = 0; i < 5000; i++) Say(guest, 1, ObjectId.Of(guest.Id, 0));
        Assert.InRange(host.Heard.Count, 500, 600);
        for (int i = 0; i < 50; i++) Ask(host, new(RoomMessageType.Chat, Text: "buy"));
        Assert.Equal(3, guest.Lines.Count);
        guest.ResetLimits();
        Assert.True(Say(guest, 1, ObjectId.Of(guest.Id, 0)));
    }
}
