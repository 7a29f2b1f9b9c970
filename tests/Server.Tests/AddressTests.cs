/*
 * Checks how server addresses are read and written as text, and what clients do with the key, port
 * and host in them. The parsing test works on text alone, while the others call the server of the
 * base class or start a further GameServer. Port 0 lets the system pick a free port, so the tests
 * take the real one from the started server's Address.
 */
using System.Net;
using Network;
using Network.Service;
using Server;

namespace Tests;

/// <summary>Server addresses and keys.</summary>
public sealed class AddressTests : ServerTest
{
    /// <summary>
    /// Text without a port gets 47800. An IPv6 address needs brackets, because its own colons could
    /// not be told from the one before a port. A null host means that Read returns null, and the
    /// port then becomes 0.
    /// </summary>
    [Theory]
    [InlineData("play.example.org", "play.example.org", 47800)]
    [InlineData("192.0.2.7:443#abc", "192.0.2.7", 443)]
    [InlineData("[2001:db8::7]:50000", "2001:db8::7", 50000)]
    [InlineData("[2001:db8::7]", "2001:db8::7", 47800)]
    [InlineData("2001:db8::7", null, 0)]
    [InlineData("a b", null, 0)]
    [InlineData("host/path", null, 0)]
    public void Server_addresses_are_parsed(string text, string? host, int port)
    {
        var address = ServerAddress.Read(text);
        Assert.Equal((host, port), (address?.HostName, address?.Port ?? 0));
        // ToString has to keep the brackets, port and key, or reading its text gives a different
        // address.
        if (address is not null) Assert.Equal(address, ServerAddress.Read(address.ToString()));
    }

    [Fact]
    public async Task A_different_key_is_reported_as_a_key_mismatch()
    {
        var problem = await Assert.ThrowsAsync<ServiceException>(() => Connect(Server.Address with { Key = new('0', 64) }).Hello());
        Assert.True(problem.IsKeyMismatch);
        problem = await Assert.ThrowsAsync<ServiceException>(() => Connect(Server.Address with { Port = 1 }).Hello());
        Assert.False(problem.IsKeyMismatch);
    }

    /// <summary>Clients can only switch to another server if it has the same key.</summary>
    [Fact]
    public async Task Servers_with_one_database_have_one_key()
    {
        if (Options.Database == "") return;                       // SQLite files can't be shared
        // The second server has its own folder, so an equal key shows that it came from the shared
        // database.
        var options = new ServerOptions { Port = 0, Data = Path.Combine(Folder, "second"), Database = Options.Database, IsLocal = true };
        await using var second = await GameServer.Start(options);
        Assert.Equal(Server.Address.Key, second.Address.Key);
    }

    [Fact]
    public async Task A_server_listens_on_IPv4_and_IPv6()
    {
        var options = new ServerOptions { Port = 0, Data = Path.Combine(Folder, "public") };
        await using var open = await GameServer.Start(options);
        foreach (string host in (string[])["127.0.0.1", "[::1]", "localhost"]) await Connect(open.Address with { Host = host }).Hello();
    }

    /// <summary>The system prefers 127.0.0.1, but clients ignore replies from another address than they called.</summary>
    [Fact]
    public async Task Rooms_reply_from_the_chosen_address()
    {
        var chosen = IPAddress.Parse("127.0.0.2");
        await using var open = await GameServer.Start(new() { Port = 0, Data = Path.Combine(Folder, "public"), Listen = chosen });
        // The room's address has one character before its port, so [1..] leaves just the number.
        // The host is set to the chosen address.
        var access = await Connect(open.Address).Request<RoomAccess>("POST", "/rooms", new RoomRequest(RoomRequestType.Quick, Mode: "a"));
        using var member = new RoomMember(new RoomClient([new(chosen, int.Parse(access.Address[1..]))], new(access.Room), new(access)));
        await member.HasJoined();
    }
}
