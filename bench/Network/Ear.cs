/*
 * Stamps a reliable message with the sender's clock and, when one arrives, records its age instead
 * of passing it on. Everything else goes through to the wrapped link or to the guest given to the
 * latest Poll. Both ends must run on one machine, because Stopwatch timestamps of two machines
 * can't be compared.
 */
using System.Buffers.Binary;
using System.Diagnostics;
using Network;

namespace Benchmarks;

/// <summary>Wraps a connection to a room and measures the latency of reliable messages, such as hits.</summary>
sealed class Ear(IRoomLink link, Spread milliseconds) : IRoomLink, IRoomGuest
{
    /// <summary>Object number that no game uses.</summary>
    const int Nothing = ObjectId.MostObjects;

    IRoomGuest? guest;

    public IRoomLink Link => link;
    public RoomState Room => link.Room;
    public void Send(ReadOnlySpan<byte> message, bool reliable) => link.Send(message, reliable);
    public void Flush() => link.Flush();
    public void Dispose() => link.Dispose();

    public void Poll(IRoomGuest listener)
    {
        // Must be set before polling, because the link calls back into this object, which forwards
        // to the guest.
        guest = listener;
        link.Poll(this);
    }

    public static void Say(IRoomLink link)
    {
        Span<byte> word = stackalloc byte[Header.Length + sizeof(long)];
        Header.Write(word, Mark.None, ObjectId.Of(link.Room.Me, Nothing), 0);
        BinaryPrimitives.WriteInt64LittleEndian(word[Header.Length..], Stopwatch.GetTimestamp());
        link.Send(word, true);
        link.Flush();
    }

    void IRoomGuest.Received(ReadOnlySpan<byte> message)
    {
        if (Header.ThingOf(message) >> 6 != Nothing) guest!.Received(message);
        else milliseconds.Add(Stopwatch.GetElapsedTime(BinaryPrimitives.ReadInt64LittleEndian(message[Header.Length..])).TotalMilliseconds);
    }

    void IRoomGuest.Told(in RoomMessage news) => guest!.Told(news);
    void IRoomGuest.Closed(Ending why) => guest!.Closed(why);
}
