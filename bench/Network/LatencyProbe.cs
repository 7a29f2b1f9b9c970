using System.Buffers.Binary;
using System.Diagnostics;
using Network;

namespace Benchmarks;

/// <summary>Wraps a connection to a room and measures the latency of reliable messages, such as hits.</summary>
sealed class LatencyProbe(IRoomLink link, Spread milliseconds) : IRoomLink, IRoomListener
{
    /// <summary>Object number that no game uses.</summary>
    const int Nothing = ObjectId.MaxObjects;

    IRoomListener? guest;

    public IRoomLink Link => link;
    public RoomState Room => link.Room;
    public void Send(ReadOnlySpan<byte> message, bool reliable) => link.Send(message, reliable);
    public void Flush() => link.Flush();
    public void Dispose() => link.Dispose();

    public void Poll(IRoomListener listener)
    {
        guest = listener;
        link.Poll(this);
    }

    public static void Say(IRoomLink link)
    {
        Span<byte> word = stackalloc byte[Header.Length + sizeof(long)];
        Header.Write(word, MessageFlags.None, ObjectId.Of(link.Room.Me, Nothing), 0);
        BinaryPrimitives.WriteInt64LittleEndian(word[Header.Length..], Stopwatch.GetTimestamp());
        link.Send(word, true);
        link.Flush();
    }

    void IRoomListener.Received(ReadOnlySpan<byte> message)
    {
        if (Header.ObjectOf(message) >> 6 != Nothing) guest!.Received(message);
        else milliseconds.Add(Stopwatch.GetElapsedTime(BinaryPrimitives.ReadInt64LittleEndian(message[Header.Length..])).TotalMilliseconds);
    }

    void IRoomListener.RoomChanged(in RoomMessage news) => guest!.RoomChanged(news);
    void IRoomListener.Closed(CloseReason why) => guest!.Closed(why);
}
