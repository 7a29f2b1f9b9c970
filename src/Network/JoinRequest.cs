using System.Text;
using LiteNetLib.Utils;

namespace Network;

/// <summary>Request of a client to join a room.</summary>
/// <param name="Protocol">Protocol number of the client's build. All members of a room have the same one.</param>
/// <param name="Ticket">Proof of access, checked by the server's <see cref="IRoomHooks"/>.</param>
public readonly record struct JoinRequest(string Room, int Protocol = 0, byte[]? Ticket = null)
{
    public NetDataWriter Write(ReadOnlySpan<byte> cookie)
    {
        var writer = new NetDataWriter();
        writer.Put(RoomClient.Version);
        writer.PutBytesWithLength(cookie.ToArray());
        writer.Put(Protocol);
        writer.PutBytesWithLength(Encoding.UTF8.GetBytes(Room));
        writer.PutBytesWithLength(Ticket ?? []);
        return writer;
    }

    /// <summary>Reads a request. Returns null if it is valid, otherwise the reason for rejecting it.</summary>
    internal static CloseReason? Read(NetDataReader reader, out JoinRequest request, out byte[] cookie)
    {
        (request, cookie) = (default, []);
        if (!reader.TryGetInt(out int version) || version != RoomClient.Version) return CloseReason.VersionMismatch;
        if (!reader.TryGetBytesWithLength(out cookie) || !reader.TryGetInt(out int protocol)
            || !reader.TryGetBytesWithLength(out byte[] room) || !reader.TryGetBytesWithLength(out byte[] ticket))
            return CloseReason.NotInvited;
        request = new(Encoding.UTF8.GetString(room), protocol, ticket);
        return null;
    }
}
