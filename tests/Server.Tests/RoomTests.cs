using System.Net;
using System.Net.Sockets;
using Network;
using Network.Service;

namespace Tests;

public sealed class RoomTests : ServerTest
{
    /// <summary>A client in a room that only receives.</summary>
    internal sealed class Device : IRoomListener, IDisposable
    {
        public readonly RoomClient Link;
        public string Room { get; }
        public CloseReason? Ended { get; private set; }
        public List<string> Heard { get; } = [];

        public Device(RoomAccess entrance, int protocol = 0)
        {
            Room = entrance.Room;
            int colon = entrance.Address.LastIndexOf(':');
            Link = new([new(IPAddress.Loopback, int.Parse(entrance.Address[(colon + 1)..]))], new(entrance.Room, protocol), new(entrance));
        }

        public async Task<Device> Until(Func<Device, bool> reached)
        {
            for (var end = DateTime.UtcNow + Patience; !reached(this); await Task.Delay(5))
            {
                Link.Poll(this);
                Assert.True(DateTime.UtcNow < end, $"It never came to that; the room has ended: {Ended}");
            }
            return this;
        }

        public Task<Device> IsIn() => Until(d => d.Link.Room.Me != 0);
        void IRoomListener.Received(ReadOnlySpan<byte> message) { }
        void IRoomListener.RoomChanged(in RoomMessage news) { if (news.Type == RoomMessageType.Said) Heard.Add(news.Text); }
        void IRoomListener.Closed(CloseReason why) => Ended = why;
        public void Dispose() => Link.Dispose();
    }

    static RoomRequest Quick(int skill = 1, string mode = "DeathMatch") =>
        new(RoomRequestType.Quick, Guest: "Somebody", Mode: mode, Skill: skill, From: skill < 7 ? 1 : 7, To: skill < 7 ? 6 : 14, Places: 4,
            Properties: new() { [RoomKeys.Arena] = $"arena of {skill}" });

    static Task<RoomAccess> Ask(ServiceClient line, RoomRequest wish) => line.Ask<RoomAccess>("POST", "/rooms", wish);

    /// <summary>Joins like the game does: if the room is full by then, it requests another one.</summary>
    static async Task<Device> Play(ServiceClient line, RoomRequest wish)
    {
        for (int tries = 0; ; tries++)
        {
            var device = await new Device(await Ask(line, wish)).Until(static d => d.Link.Room.Me != 0 || d.Ended is not null);
            if (device.Ended is null) return device;
            Assert.Equal((CloseReason.RoomFull, true), (device.Ended, tries < 5));
            device.Dispose();
        }
    }

    [Fact]
    public async Task Quick_play_fills_rooms_with_similar_players_even_if_some_never_join()
    {
        var line = Line();
        using var ends = new CancellationTokenSource();
        var phantoms = Task.Run(async () => { while (!ends.IsCancellationRequested) await Ask(line, Quick()); });
        var devices = await Task.WhenAll(Enumerable.Range(0, 8).Select(_ => Play(line, Quick())));
        await ends.CancelAsync();
        await phantoms;
        Assert.Equal([4, 4], devices.GroupBy(static d => d.Room).Select(static room => room.Count()));
        Assert.Equal("arena of 1", devices[0].Link.Room[RoomKeys.Arena]);
        Assert.Equal("DeathMatch", devices[0].Link.Room[RoomKeys.Mode]);
        Assert.Equal("Somebody", devices[0].Link.Room.Members[0][MemberKeys.Name]);
        foreach (var device in devices) device.Dispose();
    }

    [Fact]
    public async Task Quick_play_only_finds_rooms_that_suit_the_player()
    {
        var (line, ann) = (Line(), await Come("Ann"));
        using var first = await Play(line, Quick());
        string room = first.Room;
        async Task<bool> Finds(RoomRequest wish)
        {
            await Task.Delay(500);                                 // the directory is updated ten times a second
            return (await Ask(line, wish)).Room == room;
        }

        Assert.True(await Finds(Quick()));
        Assert.False(await Finds(Quick(skill: 9)));
        Assert.False(await Finds(Quick(mode: "SurvivalMatch")));
        Assert.False(await Finds(Quick() with { Protocol = 2 }));
        first.Link.SetRoomProperty(RoomKeys.EndsSoon, "1");                // the last minute of a round
        first.Link.Flush();
        Assert.False(await Finds(Quick()));

        using var lobby = await new Device(await Ask(ann.Line, new(RoomRequestType.Open, Mode: "Lobby", Places: 4))).IsIn();
        room = lobby.Room;
        Assert.True(await Finds(Quick(mode: "Lobby")));            // without a running match, a lobby is better than an empty room
    }

    [Fact]
    public async Task Players_who_search_on_two_servers_at_once_get_the_same_room()
    {
        if (Options.Database == "") return;                        // only PostgreSQL can be shared
        await using var second = await global::Server.GameServer.Start(new()
        {
            Port = 0, Data = Path.Combine(Folder, "second"), Database = Options.Database, IsLocal = true,
        });
        for (int i = 0; i < 10; i++)
        {
            var entrances = await Task.WhenAll(Ask(Line(), Quick(mode: $"mode {i}")), Ask(Line(second.Address), Quick(mode: $"mode {i}")));
            Assert.Equal(entrances[0].Room, entrances[1].Room);
        }
    }

    [Fact]
    public async Task Only_friends_see_a_friends_room_and_an_invitation_opens_it()
    {
        var (ann, ben, eve) = (await Come("Ann"), await Come("Ben"), await Come("Eve"));
        await ann.Line.Ask<FriendRequestResult>("POST", "/friends", new FriendName("Ben"));
        await ben.Line.Tell("POST", $"/letters/{(await ben.Hear(n => n.Letters.Count == 1)).Letters[0].Id}", new MessageResponse(true));

        // An invalid mode of one room must not break the whole list.
        using var other = await new Device(await Ask(eve.Line, new(RoomRequestType.Open, Mode: "DeathMatch"))).IsIn();
        other.Link.SetRoomProperty(RoomKeys.Mode, "a\0b");

        using var opened = await new Device(await Ask(ann.Line, new(RoomRequestType.Open, Mode: "TeamdeathMatch", IsListed: false))).IsIn();
        Assert.Equal(("Ann", ann.Id), (opened.Link.Room.Members[0][MemberKeys.Name], opened.Link.Room.Members[0][MemberKeys.Account]));
        opened.Link.SetMemberProperty(MemberKeys.Name, "Ben");               // the server has set the name, so the client can't change it
        var seen = (await ben.Hear(n => n.Friends is [{ Room: not "" }])).Friends[0];
        Assert.Equal("TeamdeathMatch", seen.Mode);
        await ann.Line.Tell("POST", $"/friends/{ben.Id}/invite");
        var call = (await ben.Hear(n => n.Letters is [{ Type: InboxEntryType.RoomInvitation }])).Letters[0];
        Assert.Equal((seen.Room, "TeamdeathMatch"), (call.Room, call.Text));

        using var joined = await new Device(await Ask(ben.Line, new(RoomRequestType.Join, call.Room))).IsIn();
        Assert.Equal(["Ann", "Ben"], joined.Link.Room.Members.Select(m => m[MemberKeys.Name]));
        Assert.NotEqual(call.Room, (await Ask(eve.Line, Quick(mode: "TeamdeathMatch"))).Room);
        joined.Dispose();
        opened.Dispose();
        await ben.Hear(n => n.Friends is [{ Room: "" }] && n.Letters.Count == 0);
        Assert.Equal(HttpStatusCode.NotFound,
            (await Assert.ThrowsAsync<ServiceException>(() => Ask(ben.Line, new(RoomRequestType.Join, call.Room)))).Status);
    }

    [Fact]
    public async Task A_ticket_admits_one_device_to_one_room_and_invalid_tickets_none()
    {
        var (ann, eve) = (await Come("Ann"), await Come("Eve"));
        var entrance = await Ask(ann.Line, new(RoomRequestType.JoinOrOpen, "here"));
        Assert.Equal(HttpStatusCode.Unauthorized,
            (await Assert.ThrowsAsync<ServiceException>(() => Ask(Line(), new(RoomRequestType.Join, "here")))).Status);
        using var inside = await new Device(entrance).IsIn();

        var others = await Ask(eve.Line, new(RoomRequestType.JoinOrOpen, "there"));
        var key = new byte[32];
        (RoomAccess, CloseReason)[] wrong =
        [
            (others with { Room = "here" }, CloseReason.NotInvited), (others with { Key = key }, CloseReason.NoResponse),
            (entrance with { Key = key }, CloseReason.NoResponse), (entrance with { Ticket = new byte[200] }, CloseReason.NoResponse),
        ];
        var endings = Task.WhenAll(wrong.Select(static async one =>
        {
            using var stranger = new Device(one.Item1);
            return (one.Item2, (await stranger.Until(static d => d.Ended is not null)).Ended!.Value);
        }));

        using var socket = new UdpClient();
        var (noise, place) = (new Random(1), new IPEndPoint(IPAddress.Loopback, int.Parse(entrance.Address[1..])));
        for (int i = 0; i < 5000; i++)
        {
            byte[] datagram = new byte[noise.Next(1, 500)];
            noise.NextBytes(datagram);
            if (i % 2 == 0) datagram[0] = (byte)(i / 2 % 2);
            await socket.SendAsync(datagram, place);
            if (i % 100 == 0) await Task.Delay(1);
        }
        Assert.All(await endings, static ending => Assert.Equal(ending.Item1, ending.Item2));
        inside.Link.SendChat("still here");
        await inside.Until(d => d.Heard.Contains("still here"));
        Assert.Single(inside.Link.Room.Members);
    }

    /// <summary>A router between a client and the server (NAT).</summary>
    sealed class Router : IDisposable
    {
        readonly UdpClient inside = Open();
        readonly IPEndPoint server;
        IPEndPoint client;
        UdpClient outside = Open();

        public Router(int port)
        {
            client = server = new(IPAddress.Loopback, port);
            Pass(inside, datagram =>
            {
                client = datagram.RemoteEndPoint;
                lock (Sent) Sent.Add(datagram.Buffer);
                outside.Send(datagram.Buffer, server);
            });
            Listen();
        }

        static UdpClient Open() => new(new IPEndPoint(IPAddress.Loopback, 0));
        void Listen() => Pass(outside, datagram => inside.Send(datagram.Buffer, client));

        static async void Pass(UdpClient from, Action<UdpReceiveResult> on)
        {
            try { while (true) on(await from.ReceiveAsync()); }
            catch (Exception closed) when (closed is ObjectDisposedException or SocketException) { }
        }

        public int Port => ((IPEndPoint)inside.Client.LocalEndPoint!).Port;

        /// <summary>The datagrams that the client has sent.</summary>
        public List<byte[]> Sent { get; } = [];

        /// <summary>Sends a datagram from the address at which the server knows the client.</summary>
        public void Forge(byte[] datagram) => outside.Send(datagram, server);

        public void ChangeAddress()
        {
            outside.Dispose();
            outside = Open();
            Listen();
        }

        public void Dispose()
        {
            inside.Dispose();
            outside.Dispose();
        }
    }

    /// <summary>Attackers can forge a member's address, and get a valid ticket with one request.</summary>
    [Fact]
    public async Task Forged_datagrams_can_not_take_over_a_members_address()
    {
        var line = Line();
        var (own, others) = (await Ask(line, Quick()), await Ask(line, Quick()));
        int port = int.Parse(own.Address[1..]);
        using var router = new Router(port);
        using var member = new Device(own with { Address = $":{router.Port}" });
        await member.IsIn();
        byte[] foreign = new byte[600];
        int length = new EncryptedChannel(others.Key, isServer: false, others.Ticket).Encrypt([3, 1, 0], foreign);
        using var elsewhere = new UdpClient();
        for (int i = 0; i < 20; i++)
        {
            router.Forge(foreign[..length]);
            lock (router.Sent) elsewhere.Send(router.Sent[i % router.Sent.Count], new IPEndPoint(IPAddress.Loopback, port));
        }
        member.Link.SendChat("still here");
        await member.Until(d => d.Heard.Contains("still here"));
    }

    /// <summary>
    /// The router changes the client's port. The connection ends on both sides, and the client can join again immediately.
    /// </summary>
    [Fact]
    public async Task A_client_whose_address_changes_can_join_again()
    {
        var line = Line();
        using var other = await Play(line, Quick());
        var entrance = await Ask(line, Quick());
        using var router = new Router(int.Parse(entrance.Address[1..]));
        using var member = await new Device(entrance with { Address = $":{router.Port}" }).IsIn();
        router.ChangeAddress();
        await member.Until(static d => d.Ended is not null);
        Assert.Equal(CloseReason.ConnectionLost, member.Ended);
        using var again = await Play(line, Quick());
        Assert.Equal(other.Room, again.Room);
        await other.Until(static d => d.Link.Room.Members.Count == 2);
    }
}
