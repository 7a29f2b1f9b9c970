using System.Buffers.Binary;
using System.Diagnostics;
using Network;

namespace Benchmarks;

/// <summary>Wraps a connection to a room and measures the latency of reliable messages, such as hits.</summary>
sealed class LatencyProbe(IRoomLink link, Spread milliseconds) : IRoomLink, IRoomListener
{
    /// <summary>Object number that no game uses.</summary>
    const int ProbeObject = ObjectId.MaxObjects;

    IRoomListener? listener;

    public IRoomLink Link => link;
    public RoomState Room => link.Room;
    public void Send(ReadOnlySpan<byte> message, bool reliable) => link.Send(message, reliable);
    public void Flush() => link.Flush();
    public void Dispose() => link.Dispose();

    public void Poll(IRoomListener listener)
    {
        this.listener = listener;
        link.Poll(this);
    }

    /// <summary>Sends a message with the current time to the other members.</summary>
    public static void SendProbe(IRoomLink link)
    {
        Span<byte> message = stackalloc byte[Header.Length + sizeof(long)];
        Header.Write(message, MessageFlags.None, ObjectId.Of(link.Room.Me, ProbeObject), 0);
        BinaryPrimitives.WriteInt64LittleEndian(message[Header.Length..], Stopwatch.GetTimestamp());
        link.Send(message, true);
        link.Flush();
    }

    void IRoomListener.Received(ReadOnlySpan<byte> message)
    {
        if (Header.ObjectOf(message) >> 6 != ProbeObject) listener!.Received(message);
        else milliseconds.Add(Stopwatch.GetElapsedTime(BinaryPrimitives.ReadInt64LittleEndian(message[Header.Length..])).TotalMilliseconds);
    }

    void IRoomListener.RoomChanged(in RoomMessage news) => listener!.RoomChanged(news);
    void IRoomListener.Closed(CloseReason why) => listener!.Closed(why);
}
