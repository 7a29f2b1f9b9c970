namespace Network;

/// <summary>
/// Peer timeout that tolerates a stalled process. After a stall of this process, received datagrams wait unread, so the timeout is
/// suspended until they have been processed.
/// </summary>
public sealed class PeerTimeout
{
    /// <summary>Timeout in milliseconds. A connection with 50 % packet loss and 1 s latency was silent for 2.5 s at most.</summary>
    const int LongestSilence = 5000;

    const int Asleep = 500, WakesUp = 1000;

    long last, awakeAt;

    /// <summary>Call this on every update, even if nothing was received.</summary>
    /// <param name="now">Current time in milliseconds.</param>
    public void Update(long now)
    {
        if (now - last > Asleep) awakeAt = now + WakesUp;
        last = now;
    }

    /// <summary>True if this process hasn't stalled lately.</summary>
    public bool IsAwake => last >= awakeAt;

    /// <summary>True if a peer that has been silent for this many milliseconds has timed out.</summary>
    public bool HasTimedOut(float silence) => silence > LongestSilence && IsAwake;
}
