namespace Network;

/// <summary>
/// Who is silent for too long is gone. But whoever says so must have listened: a program that got no time for some seconds, on a busy
/// computer, reads what was said to it meanwhile only after it has woken up. The package would not wait for that.
/// </summary>
public sealed class Hearing
{
    /// <summary>A line that loses half of all datagrams and takes a second was silent for 2.5 seconds at most.</summary>
    const int LongestSilence = 5000;

    const int Asleep = 500, WakesUp = 1000;

    long last, awakeAt;

    /// <summary>To be called all the time, however little there is to hear.</summary>
    /// <param name="now">Milliseconds.</param>
    public void Listen(long now)
    {
        if (now - last > Asleep) awakeAt = now + WakesUp;
        last = now;
    }

    /// <summary>One who has been silent for so many milliseconds is gone.</summary>
    public bool Misses(float silence) => silence > LongestSilence && last >= awakeAt;
}
