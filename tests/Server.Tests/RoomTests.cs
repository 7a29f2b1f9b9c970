/*
 * Sends room requests to a running server and checks which room a client gets, who can enter it
 * and when a room or an address is free again. A test gets a RoomAccess with POST /rooms, which
 * alone puts nobody into the room, then builds a RoomMember from it and waits for HasJoined.
 * Changes reach the other members with a delay, so Until or WaitForNews has to come before an
 * assertion on them. ServerTest cleans up the server and the clients, while each test disposes of
 * its RoomMembers.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Network;
using Network.Service;

namespace Tests;

public sealed class RoomTests : ServerTest
{
    /// <summary>
    /// Skill 1 asks for the range 1 to 6 and skill 9 for 7 to 14, so the two don't overlap. The
    /// arena is named after the skill, which later tells whose request created the room.
    /// </summary>
    static RoomRequest Quick(int skill = 1, string mode = "DeathMatch") =>
        new(RoomRequestType.Quick, Guest: "Somebody", Mode: mode, Skill: skill, From: skill < 7 ? 1 : 7, To: skill < 7 ? 6 : 14, Places: 4,
            Properties: new() { [RoomKeys.Arena] = $"arena of {skill}" });

    static Task<RoomAccess> RequestRoom(ServiceClient client, RoomRequest request) => client.Request<RoomAccess>("POST", "/rooms", request);

    static async Task<RoomMember> Join(TestPlayer player, RoomRequest request) =>
        await new RoomMember(await RequestRoom(player.Client, request)).HasJoined();

    static async Task<RoomMember> Play(ServiceClient client, RoomRequest request) =>
        await new RoomMember(await RequestRoom(client, request), request.Protocol).HasJoined();

    /// <summary>
    /// Waits until each of them counts exactly as many members as were passed. It compares numbers,
    /// not identities, and with a single member it waits until that one is alone.
    /// </summary>
    static Task AreTogether(params RoomMember[] members) =>
        Task.WhenAll(members.Select(member => member.Until(m => m.Link.Room.Members.Count == members.Length)));

    [Fact]
    public async Task Quick_play_fills_rooms_with_similar_players_even_if_some_never_join()
    {
        var client = Connect();
        using var ends = new CancellationTokenSource();
        var phantoms = Task.Run(async () => { while (!ends.IsCancellationRequested) await RequestRoom(client, Quick()); });
        var members = await Task.WhenAll(Enumerable.Range(0, 8).Select(_ => Play(client, Quick())));
        // Stops the loop and waits for its last request, so that none is under way when the server
        // shuts down and an error in the loop fails the test.
        await ends.CancelAsync();
        await phantoms;
        // Eight players and four places a room: everybody sees four members only if the players
        // fill exactly two rooms.
        await Task.WhenAll(members.Select(static member => member.Until(static m => m.Link.Room.Members.Count == 4)));
        Assert.Equal("arena of 1", members[0].Link.Room[RoomKeys.Arena]);
        Assert.Equal("DeathMatch", members[0].Link.Room[RoomKeys.Mode]);
        Assert.Equal("Somebody", members[0].Link.Room.Members[0][MemberKeys.Name]);
        foreach (var member in members) member.Dispose();
    }

    [Fact]
    public async Task Quick_play_finds_the_match_that_suits_best()
    {
        var client = Connect();
        using var beginner = await Play(client, Quick());
        RoomMember? expert = null;
        // Joins, looks at who is there and leaves again when it returns. Being alone means that
        // the server has opened a new room, which gives null; otherwise the arena tells the two
        // rooms apart. The variable expert stays null until its room is opened below.
        async Task<RoomMember?> Find(RoomRequest request)
        {
            using var member = await Play(client, request);
            var others = member.Link.Room.Members.Where(other => other.Id != member.Link.Room.Me).ToList();
            return others.Count == 0 ? null : member.Link.Room[RoomKeys.Arena] == "arena of 1" ? beginner : expert;
        }

        Assert.Equal(beginner, await Find(Quick()));
        Assert.Equal(beginner, await Find(Quick(skill: 9)));      // no match of their skill is running
        Assert.Null(await Find(Quick(mode: "SurvivalMatch")));
        Assert.Null(await Find(Quick() with { Protocol = 2 }));

        await EndSoon(beginner);
        Assert.Equal(beginner, await Find(Quick()));              // better than playing alone
        // Without IsNew the server would put the expert into the beginner's room, as it did with
        // the same skill above.
        using (expert = await Play(client, Quick(skill: 9) with { IsNew = true }))
        {
            Assert.Equal((beginner, expert), (await Find(Quick()), await Find(Quick(skill: 9))));
            // With From at 1 the range is 1 to 14, so both rooms fit and the time left decides.
            Assert.Equal(expert, await Find(Quick(skill: 9) with { From = 1 }));       // the other round ends soon
            await EndSoon(expert);
            Assert.Equal((beginner, expert), (await Find(Quick()), await Find(Quick(skill: 9))));
            Assert.Null(await Find(Quick() with { IsNew = true }));
        }

        static async Task EndSoon(RoomMember host)
        {
            host.Link.SetRoomProperty(RoomKeys.EndsSoon, "1");
            await host.Until(static m => m.Link.Room[RoomKeys.EndsSoon] != "");
        }
    }

    /// <summary>Where the players start depends on the number of the match.</summary>
    [Fact]
    public async Task New_matches_of_quick_play_have_different_numbers()
    {
        var client = Connect();
        var members = await Task.WhenAll(Enumerable.Range(0, 4).Select(i => Play(client, Quick(mode: $"mode {i}"))));
        // Two different numbers are enough. It fails only if all four are equal, so a single
        // coincidence does no harm.
        Assert.NotEqual(1, members.DistinctBy(static member => member.Link.Room.Match).Count());
        foreach (var member in members) member.Dispose();
    }

    [Fact]
    public async Task Quick_play_starts_the_match_of_a_waiting_lobby()
    {
        var ann = await SignIn("Ann");
        using var lobby = await Join(ann, new(RoomRequestType.Open, Mode: "Lobby", Places: 4));
        using var newcomer = await Play(Connect(), Quick(mode: "Lobby"));
        await lobby.Until(static m => m.Link.Room is { Members.Count: 2, Phase: Phase.Countdown });
        await newcomer.Until(static m => m.Link.Room.Phase == Phase.Match);
    }

    [Fact]
    public async Task Players_who_search_on_two_servers_at_once_get_the_same_room()
    {
        if (Options.Database == "") return;                        // only PostgreSQL can be shared
        // Shares the database but has its own data folder, inside Folder so that it is deleted
        // with it. Port 0 lets the system pick a free port.
        await using var second = await global::Server.GameServer.Start(new()
        {
            Port = 0, Data = Path.Combine(Folder, "second"), Database = Options.Database, IsLocal = true,
        });
        // A new mode in each round means that no room exists yet, so both servers have to agree on
        // one while it is being created.
        for (int i = 0; i < 10; i++)
        {
            var request = Quick(mode: $"mode {i}");
            var access = await Task.WhenAll(RequestRoom(Connect(), request), RequestRoom(Connect(second.Address), request));
            Assert.Equal(access[0].Address, access[1].Address);
        }
    }

    [Fact]
    public async Task Only_friends_see_a_friends_room_and_an_invitation_opens_it()
    {
        var (ann, ben, eve) = (await SignIn("Ann"), await SignIn("Ben"), await SignIn("Eve"));
        await ann.Client.Request<FriendRequestResult>("POST", "/friends", new FriendName("Ben"));
        var friendRequest = (await ben.WaitForNews(n => n.Messages.Count == 1)).Messages[0];
        await ben.Client.Request("POST", $"/letters/{friendRequest.Id}", new MessageResponse(true));

        // An invalid mode of one room must not break the whole list.
        using var other = await Join(eve, new(RoomRequestType.Open, Mode: "DeathMatch"));
        other.Link.SetRoomProperty(RoomKeys.Mode, "a\0b");

        using var opened = await Join(ann, new(RoomRequestType.Open, Mode: "TeamdeathMatch", IsListed: false));
        Assert.Equal(("Ann", ann.Id), (opened.Link.Room.Members[0][MemberKeys.Name], opened.Link.Room.Members[0][MemberKeys.Account]));
        opened.Link.SetMemberProperty(MemberKeys.Name, "Ben");               // the server has set the name, so the client can't change it
        var seen = (await ben.WaitForNews(n => n.Friends is [{ Room: not "" }])).Friends[0];
        Assert.Equal(("TeamdeathMatch", true), (seen.Mode, seen.IsInLobby));
        await ann.Client.Request("POST", $"/friends/{ben.Id}/invite");
        var invitation = (await ben.WaitForNews(n => n.Messages is [{ Type: InboxMessageType.RoomInvitation }])).Messages[0];
        Assert.Equal((seen.Room, "TeamdeathMatch"), (invitation.Room, invitation.Text));

        using var joined = await Join(ben, new(RoomRequestType.Join, invitation.Room));
        // Would read Ben twice if the change of name above had been accepted.
        Assert.Equal(["Ann", "Ben"], joined.Link.Room.Members.Select(m => m[MemberKeys.Name]));
        // Eve asks for the same mode but isn't a friend. Being alone shows that quick play opened
        // another room for her.
        using (var stranger = await Play(eve.Client, Quick(mode: "TeamdeathMatch"))) Assert.Single(stranger.Link.Room.Members);
        opened.Link.SetPhase(Phase.Match);
        await opened.Until(static m => m.Link.Room.Phase == Phase.Match);
        await ben.WaitForNews(static n => n.Friends is [{ IsInLobby: false, Room: not "" }]);
        // Ben stays inside, so the room goes on. But Ann has left it, which clears the room of her
        // entry in Ben's news and withdraws her invitation.
        opened.Dispose();
        await ben.WaitForNews(n => n.Friends is [{ Room: "" }] && n.Messages.Count == 0); // although the room still exists
        joined.Dispose();
        // Ann's news show that the server has noticed Ben's departure. A request sent earlier
        // could still find the room.
        await ann.WaitForNews(n => n.Friends is [{ Room: "" }]);
        Assert.Equal(HttpStatusCode.NotFound,
            (await Assert.ThrowsAsync<ServiceException>(() => RequestRoom(ben.Client, new(RoomRequestType.Join, invitation.Room)))).Status);
    }

    [Fact]
    public async Task A_ticket_admits_one_device_to_one_room_and_invalid_tickets_none()
    {
        var (ann, eve) = (await SignIn("Ann"), await SignIn("Eve"));
        var access = await RequestRoom(ann.Client, new(RoomRequestType.JoinOrOpen, "here"));
        Assert.Equal(HttpStatusCode.Unauthorized,
            (await Assert.ThrowsAsync<ServiceException>(() => RequestRoom(Connect(), new(RoomRequestType.Join, "here")))).Status);
        using var inside = await new RoomMember(access).HasJoined();

        var others = await RequestRoom(eve.Client, new(RoomRequestType.JoinOrOpen, "there"));
        // A ticket with its own key but for another room is answered with a refusal. With a
        // changed key or ticket the server stays silent, so the client gives up with NoResponse.
        var key = new byte[32];
        (RoomAccess, CloseReason)[] wrong =
        [
            (others with { Room = "here" }, CloseReason.NotInvited), (others with { Key = key }, CloseReason.NoResponse),
            (access with { Key = key }, CloseReason.NoResponse), (access with { Ticket = new byte[200] }, CloseReason.NoResponse),
        ];
        // Not awaited yet: these attempts run while the noise below arrives, and each result
        // carries its expected reason along.
        var endings = Task.WhenAll(wrong.Select(static async one =>
        {
            using var stranger = new RoomMember(one.Item1);
            return (one.Item2, (await stranger.Until(static m => m.CloseReason is not null)).CloseReason!.Value);
        }));

        using var socket = new UdpClient();
        // The fixed seed repeats the same noise in each run. The address begins with a colon,
        // which is cut off to get the port.
        var (noise, endPoint) = (new Random(1), new IPEndPoint(IPAddress.Loopback, int.Parse(access.Address[1..])));
        for (int i = 0; i < 5000; i++)
        {
            byte[] datagram = new byte[noise.Next(1, 500)];
            noise.NextBytes(datagram);
            // Even rounds set the first byte to 0 and 1 in turn (0 for i = 0, 1 for i = 2, 0 for i
            // = 4), odd ones leave it random.
            if (i % 2 == 0) datagram[0] = (byte)(i / 2 % 2);
            await socket.SendAsync(datagram, endPoint);
            if (i % 100 == 0) await Task.Delay(1);
        }
        Assert.All(await endings, static ending => Assert.Equal(ending.Item1, ending.Item2));
        inside.Link.SendChat("still here");
        await inside.Until(m => m.ChatMessages.Contains("still here"));
        Assert.Single(inside.Link.Room.Members);
    }

    /// <summary>Attackers can forge a member's address, and get a valid ticket with one request.</summary>
    [Fact]
    public async Task Forged_datagrams_can_not_take_over_a_members_address()
    {
        var client = Connect();
        var (own, others) = (await RequestRoom(client, Quick()), await RequestRoom(client, Quick()));
        int port = int.Parse(own.Address[1..]);
        using var router = new NatRouter(port);
        using var member = new RoomMember(own with { Address = $":{router.Port}" });
        await member.HasJoined();
        byte[] foreign = new byte[600];
        // Encrypted as a client would do it, but with the key and ticket of an access that isn't
        // the member's. Encrypt returns how much of the buffer it has filled.
        int length = new EncryptedChannel(others.Key, isServer: false, others.Ticket).Encrypt([3, 1, 0], foreign);
        using var elsewhere = new UdpClient();
        for (int i = 0; i < 20; i++)
        {
            router.Forge(foreign[..length]);
            // Repeats the member's real datagrams from another address. Sent can't be empty after
            // HasJoined, and the remainder wraps around if it holds fewer than 20. The router is
            // still running, hence the lock.
            lock (router.Sent) elsewhere.Send(router.Sent[i % router.Sent.Count], new IPEndPoint(IPAddress.Loopback, port));
        }
        member.Link.SendChat("still here");
        await member.Until(m => m.ChatMessages.Contains("still here"));
    }

    /// <summary>Routers give the port of a player who has left to the next one.</summary>
    [Fact]
    public async Task An_address_is_free_as_soon_as_its_player_has_left()
    {
        var client = Connect();
        using var other = await Play(client, Quick());
        var access = await RequestRoom(client, Quick());
        using var router = new NatRouter(int.Parse(access.Address[1..]));
        var first = await new RoomMember(access with { Address = $":{router.Port}" }).HasJoined();
        await other.Until(static m => m.Link.Room.Members.Count == 2);
        first.Dispose();
        // With one argument this waits until the other player is alone, so the clock starts only
        // after the server has removed the first one.
        await AreTogether(other);
        var clock = Stopwatch.StartNew();
        using var next = new RoomMember(await RequestRoom(client, Quick()) with { Address = $":{router.Port}" });
        await next.HasJoined();
        Assert.InRange(clock.Elapsed.TotalSeconds, 0, 4.5);
    }

    /// <summary>
    /// The router changes the client's port. The connection ends on both sides, and the client can join again immediately.
    /// </summary>
    [Fact]
    public async Task A_client_whose_address_changes_can_join_again()
    {
        var client = Connect();
        using var other = await Play(client, Quick());
        var access = await RequestRoom(client, Quick());
        using var router = new NatRouter(int.Parse(access.Address[1..]));
        using var member = await new RoomMember(access with { Address = $":{router.Port}" }).HasJoined();
        router.ChangeAddress();
        await member.Until(static m => m.CloseReason is not null);
        Assert.Equal(CloseReason.ConnectionLost, member.CloseReason);
        using var again = await Play(client, Quick());
        // A count of two proves that the server has removed the old connection as well; otherwise
        // there would be three members.
        await AreTogether(other, again);
    }
}
