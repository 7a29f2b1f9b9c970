namespace Network;

/// <summary>
/// Chooses the host, and finds members whose games have frozen or never play. Both depend on the messages of their games, since the
/// connection of a frozen game still works.
/// </summary>
public sealed partial class Room
{
    /// <summary>
    /// Milliseconds without a message that only the host may send, after which another member becomes host. Games send one every second.
    /// Longer than other timeouts, since a host that leaves hands over at once.
    /// </summary>
    const int HostTimeout = 6000;

    /// <summary>Milliseconds after which a new host that hasn't sent such a message is replaced.</summary>
    const int FirstHostTimeout = 2500;

    /// <summary>
    /// Milliseconds without a match message after which a member who has played is disconnected, since its game has frozen. Games send
    /// movement 20 times a second, but a busy computer can stop them for 5 seconds. After 8, other devices would reject the movement.
    /// </summary>
    const int FrozenTimeout = 7000;

    /// <summary>
    /// Number of frames before a member counts as playing, and the milliseconds between two of them at least. The first ones can take many
    /// seconds on a busy computer.
    /// </summary>
    const int FirstFrames = 10, ShortestFrame = 20;

    /// <summary>
    /// Milliseconds after which a member who hasn't played yet can lose its place to a newcomer. Most computers load an arena faster.
    /// </summary>
    const int LoadingTimeout = 12_000;

    /// <summary>Milliseconds for which a request for another host counts. Games repeat it every second.</summary>
    const int RefusalTimeout = 5000;

    /// <summary>Time in milliseconds, and when the host must have sent its next message.</summary>
    long now, hostDue;

    public bool IsFull => members.Count >= State.Places && IdleMember is null;

    /// <summary>A member who can lose its place to a newcomer, or null.</summary>
    internal MemberConnection? IdleMember => members.Find(IsIdle);

    /// <summary>Number of members whose games take part in the match, or have just begun to load it.</summary>
    public int ActiveCount => members.Count(member => !IsIdle(member));

    bool IsIdle(MemberConnection member) => IsSilent(member) && now - member.ActiveAt > LoadingTimeout;

    internal bool IsFrozen(MemberConnection member) => IsSilent(member) && member.Frames > FirstFrames;

    bool IsSilent(MemberConnection member) =>
        State.Phase == Phase.Match && !member.JoinDecision.KeepsPlace && now - member.ActiveAt > FrozenTimeout;

    bool IsPlaying(MemberConnection member) => State.Find(member.Id)!.IsPlaying;

    void ReplaceHost(bool isSilent)
    {
        if (members.Find(member => member.Id == State.Host) is { } host && IsPlaying(host))
            (host.HasFailedAsHost, host.MayRefuseHost) = (true, host.MayRefuseHost && !isSilent);
        BeginHosting();
        UpdateHost();
    }

    /// <summary>
    /// True if at least two members, and more than half of those who aren't host, ask for another host. A single one may be wrong or
    /// hostile. Members who were host themselves and didn't run the match have no vote: two of them could end every host's turn.
    /// </summary>
    bool IsHostRefused
    {
        get
        {
            int refusing = members.Count(member => member.MayRefuseHost && now - member.RefusedHostAt < RefusalTimeout);
            return refusing >= 2 && 2 * refusing > members.Count(IsPlaying) - 1;
        }
    }

    /// <summary>
    /// Replaces a host that is still loading or has failed to run the match, if somebody else is playing. When all have failed, each gets
    /// another try in turn.
    /// </summary>
    void UpdateHost()
    {
        int current = members.FindIndex(member => member.Id == State.Host);
        if (State.Phase != Phase.Match || current < 0 || IsFit(members[current])) return;
        var next = members.Find(IsFit) ?? members.Skip(current + 1).Concat(members).FirstOrDefault(IsPlaying);
        if (next is null || next == members[current]) return;
        BeginHosting();
        Broadcast(new(RoomMessageType.Host, next.Id));

        bool IsFit(MemberConnection member) => !member.HasFailedAsHost && IsPlaying(member);
    }

    /// <summary>Gives the present host time to run the match.</summary>
    void BeginHosting()
    {
        hostDue = now + FirstHostTimeout;
        foreach (var member in members) member.RefusedHostAt = null;
    }

    /// <summary>Records that a member's game has sent a match message.</summary>
    void RecordActivity(MemberConnection sender, MessageFlags flags)
    {
        if (now - sender.ActiveAt >= ShortestFrame) (sender.Frames, sender.ActiveAt) = (sender.Frames + 1, now);
        if ((flags & MessageFlags.ByHost) == 0) return;
        (hostDue, sender.HasFailedAsHost) = (now + HostTimeout, false);
    }
}
