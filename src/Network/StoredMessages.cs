namespace Network;

/// <summary>Match messages for members who join later: the latest of each kind about each object, in the original order.</summary>
sealed class StoredMessages
{
    /// <summary>
    /// Messages of one member and of all. A host with seven bots has 62. All must fit into the queue of a newcomer, see <see
    /// cref="RoomList"/>.
    /// </summary>
    const int MaxOfMember = 180, Max = 1200;

    readonly record struct Entry(long Order, byte[] Message);

    /// <summary>By object, number, and whether the host or the owner has sent it, so that no host can replace what owners say.</summary>
    readonly Dictionary<(int Object, int Number, bool ByHost), Entry> latest = [];
    long order;

    /// <summary>Returns false if the sender has stored too many.</summary>
    public bool Add(ReadOnlySpan<byte> message)
    {
        var key = (Header.ObjectOf(message), Header.NumberOf(message), (Header.FlagsOf(message) & MessageFlags.ByHost) != 0);
        if (!latest.ContainsKey(key) && (latest.Count >= Max || CountOf(Header.SenderOf(message)) >= MaxOfMember)) return false;
        latest[key] = new(order++, message.ToArray());
        return true;
    }

    int CountOf(int sender)
    {
        int count = 0;
        foreach (var (_, entry) in latest) if (Header.SenderOf(entry.Message) == sender) count++;
        return count;
    }

    public void SendTo(MemberConnection newcomer)
    {
        foreach (var entry in latest.Values.OrderBy(static entry => entry.Order)) newcomer.Send(entry.Message, true);
    }

    public void RemoveObject(int id) => Remove(stored => stored == id);
    public void RemoveObjectsOf(int member) => Remove(stored => ObjectId.OwnerOf(stored) == member);
    public void Clear() => latest.Clear();

    void Remove(Func<int, bool> which) { foreach (var key in latest.Keys.Where(key => which(key.Object)).ToList()) latest.Remove(key); }
}
