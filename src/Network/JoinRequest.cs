using LiteNetLib.Utils;

namespace Network;

/// <summary>What a client sends to join a room.</summary>
/// <param name="Protocol">Identifies the messages that the client's game knows. All members of a room have the same number.</param>
/// <param name="Ticket">Whatever the server's <see cref="IDoorman"/> wants to see.</param>
public readonly record struct JoinRequest(string Room, int Protocol = 0, byte[]? Ticket = null)
{
    public NetDataWriter Write(ReadOnlySpan<byte> cookie)
    {
        var writer = new NetDataWriter();
        writer.Put(RoomClient.Version);
        writer.PutBytesWithLength(cookie.ToArray());
        writer.Put(Protocol);
        writer.Put(Room);
        writer.PutBytesWithLength(Ticket ?? []);
        return writer;
    }

    /// <summary>Null if the request can be used, otherwise why not.</summary>
    internal static Ending? Read(NetDataReader reader, out JoinRequest request, out byte[] cookie)
    {
        (request, cookie) = (default, []);
        if (!reader.TryGetInt(out int version) || version != RoomClient.Version) return Ending.VersionMismatch;
        if (!reader.TryGetBytesWithLength(out cookie) || !reader.TryGetInt(out int protocol) || !reader.TryGetString(out string room)
            || !reader.TryGetBytesWithLength(out byte[] ticket)) return Ending.NotInvited;
        request = new(room, protocol, ticket);
        return null;
    }
}
