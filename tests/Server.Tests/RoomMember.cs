using System.Net;
using Network;
using Network.Service;

namespace Tests;

/// <summary>A client in a room of the online server. It only collects what it receives.</summary>
sealed class RoomMember : IRoomListener, IDisposable
{
    public RoomMember(RoomAccess access, int protocol = 0)
    {
        Room = access.Room;
        int colon = access.Address.LastIndexOf(':');
        Link = new([new(IPAddress.Loopback, int.Parse(access.Address[(colon + 1)..]))], new(access.Room, protocol), new(access));
    }

    public RoomClient Link { get; }

    /// <summary>Name of the room.</summary>
    public string Room { get; }

    /// <summary>Why the connection has ended; null while it lasts.</summary>
    public CloseReason? CloseReason { get; private set; }
    public List<string> ChatMessages { get; } = [];

    public async Task<RoomMember> Until(Func<RoomMember, bool> condition)
    {
        for (var end = DateTime.UtcNow + ServerTest.Timeout; !condition(this); await Task.Delay(5))
        {
            Link.Poll(this);
            Assert.True(DateTime.UtcNow < end, $"Timeout. Close reason: {CloseReason}");
        }
        return this;
    }

    public Task<RoomMember> HasJoined() => Until(static m => m.Link.Room.Me != 0);

    void IRoomListener.Received(ReadOnlySpan<byte> message) { }
    void IRoomListener.RoomChanged(in RoomMessage news) { if (news.Type == RoomMessageType.Said) ChatMessages.Add(news.Text); }
    void IRoomListener.Closed(CloseReason why) => CloseReason = why;
    public void Dispose() => Link.Dispose();
}
