namespace Game.Online;

/// <summary>
/// Limits how fast a member can add players, as a token bucket. Hosts add bots for all seats at once: at the start, after a host
/// migration, and when many players leave. Rejecting a legitimate one would desynchronise the match.
/// </summary>
sealed class SpawnLimiter
{
    const float Burst = 4 * RoomMembership.MaxPlayers, PerSecond = 1;

    readonly Dictionary<int, (float Tokens, double Time)> buckets = [];

    public bool Allows(int member, double time)
    {
        var (tokens, since) = buckets.GetValueOrDefault(member, (Burst, time));
        tokens = Math.Min(Burst, tokens + (float)(time - since) * PerSecond);
        if (tokens < 1) return false;
        buckets[member] = (tokens - 1, time);
        return true;
    }
}
