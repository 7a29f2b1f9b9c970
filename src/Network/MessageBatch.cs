namespace Network;

/// <summary>
/// Collects a room's unreliable messages for a moment, so that one datagram to each member carries the movement of several players.
/// </summary>
sealed class MessageBatch
{
    /// <summary>Longest delay of a message in milliseconds. The interpolation of other players hides it.</summary>
    const int Interval = 25;

    readonly List<(int Start, int Length)> messages = [];
    byte[] bytes = new byte[256];
    int used;
    long due;

    public void Add(ReadOnlySpan<byte> message)
    {
        if (used + message.Length > bytes.Length) Array.Resize(ref bytes, 2 * (used + message.Length));
        message.CopyTo(bytes.AsSpan(used));
        messages.Add((used, message.Length));
        used += message.Length;
    }

    public int Count => messages.Count;
    public ReadOnlySpan<byte> this[int index] => bytes.AsSpan(messages[index].Start, messages[index].Length);

    /// <summary>True if the first message has waited for the whole interval. Call it on every update.</summary>
    /// <param name="now">Current time in milliseconds.</param>
    public bool IsDue(long now)
    {
        if (messages.Count == 0) return false;
        if (due == 0) due = now + Interval;
        return now >= due;
    }

    public void Clear()
    {
        messages.Clear();
        (used, due) = (0, 0);
    }
}
