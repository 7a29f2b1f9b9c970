/*
 * Plays a client in a room for tests of the online server. Until polls the link, which reports to
 * this object as its listener, and returns once a condition on the collected state holds.
 */
using System.Net;
using Network;
using Network.Service;

namespace Tests;

/// <summary>A client in a room of the online server. It only collects what it receives.</summary>
sealed class RoomMember : IRoomListener, IDisposable
{
    public RoomMember(RoomClient link) => Link = link;

    public RoomMember(RoomAccess access, int protocol = 0) : this(new([new(IPAddress.Loopback, PortOf(access))],
        new(access.Room, protocol), new(access))) => Room = access.Room;

    /// <summary>
    /// Takes what follows the last colon, so colons within the host do no harm: "[::1]:4000" gives
    /// 4000. The host is ignored, as the tests connect to the loopback address.
    /// </summary>
    static int PortOf(RoomAccess access) => int.Parse(access.Address[(access.Address.LastIndexOf(':') + 1)..]);

    public RoomClient Link { get; }

    /// <summary>Name of the room.</summary>
    public string Room { get; } = "";

    /// <summary>Why the connection has ended; null while it lasts.</summary>
    public CloseReason? CloseReason { get; private set; }
    public List<string> ChatMessages { get; } = [];

    public async Task<RoomMember> Until(Func<RoomMember, bool> condition)
    {
        // A closed connection does not end the wait. Unless the condition looks at CloseReason, it
        // runs into the timeout, whose message names the reason.
        for (var end = DateTime.UtcNow + ServerTest.Timeout; !condition(this); await Task.Delay(5))
        {
            Link.Poll(this);
            Assert.True(DateTime.UtcNow < end, $"Timeout. Close reason: {CloseReason}");
        }
        return this;
    }

    public Task<RoomMember> HasJoined() => Until(static m => m.Link.Room.Me != 0);

    void IRoomListener.Received(ReadOnlySpan<byte> message) { }
    void IRoomListener.RoomChanged(in RoomMessage news) { if (news.Type == RoomMessageType.Chat) ChatMessages.Add(news.Text); }
    void IRoomListener.Closed(CloseReason why) => CloseReason = why;
    public void Dispose() => Link.Dispose();
}
