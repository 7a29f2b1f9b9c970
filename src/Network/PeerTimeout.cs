namespace Network;

/// <summary>
/// Decides when a peer is lost: nothing has arrived from it for 5 seconds. A peer that still answers isn't lost, however slow its frames
/// are, since LiteNetLib answers on its own thread. After a stall of this process, received datagrams wait unread, so nobody times out
/// until they have been processed.
/// </summary>
public sealed class PeerTimeout
{
    /// <summary>Timeout in milliseconds. A connection with 50 % packet loss and 1 s latency was silent for 2.5 s at most.</summary>
    const int LongestSilence = 5000;

    const int Asleep = 500, WakesUp = 1000, LongestUpdate = 100;

    long last, awakeAt;

    /// <summary>Call this on every update, even if nothing was received.</summary>
    /// <param name="now">Current time in milliseconds.</param>
    public void Update(long now)
    {
        if (now - last > Asleep) awakeAt = now + WakesUp;
        TimeAwake += Math.Min(now - last, LongestUpdate);
        last = now;
    }

    /// <summary>Milliseconds without those in which this process stalled. Use it to limit something that this process must do.</summary>
    public long TimeAwake { get; private set; }

    /// <summary>True if a peer that has been silent for this many milliseconds has timed out.</summary>
    public bool HasTimedOut(float silence) => silence > LongestSilence && last >= awakeAt;
}
