using Network;

namespace Game.Services;

/// <summary>A server with rooms of other players. How long a word takes there and back is 0 until it was measured.</summary>
public sealed record Region(string Name, string Address, int Milliseconds = 0);

/// <summary>
/// Which battle he wants: its mode, and what is told of the room that is opened for it when there is none (<see cref="RoomKeys"/>).
/// </summary>
public sealed record RoomWish(string Mode, IReadOnlyDictionary<string, string> Properties, int Places = 8)
{
    /// <summary>Nobody else finds it; friends see it, and who is called gets in.</summary>
    public bool IsForFriends { get; init; }
}

/// <summary>The way into a room, or the term of a sentence that says why there is none.</summary>
public readonly record struct RoomAnswer(IRoomLink? Link, string Problem = "");

/// <summary>Rooms beyond this network. Quick play is for everybody, the rest for those who have signed in.</summary>
public interface IRooms
{
    bool IsAvailable { get; }

    /// <summary>Term of a sentence that says why there is no server and what to do.</summary>
    string Problem { get; }

    /// <summary>The nearest first, as soon as that is known.</summary>
    IReadOnlyList<Region> Regions { get; }

    /// <summary>A server is known that others can reach, too. One on this computer doesn't count.</summary>
    bool HasServer => Regions.Any(static region => region.Address != "");

    /// <summary>Where he plays. Any address will do, also one that is not in the list.</summary>
    Region? Region { get; set; }

    /// <summary>He may want to play in a moment: what takes time on the way there is begun.</summary>
    void Prepare();

    /// <summary>Into a room of players like him, or into a new one that they will find.</summary>
    Task<RoomAnswer> QuickPlay(RoomWish wish);
    Task<RoomAnswer> Open(RoomWish wish);

    /// <summary>The room of a friend or of an invitation.</summary>
    Task<RoomAnswer> Join(string room);

    /// <summary>A room that several have agreed on.</summary>
    Task<RoomAnswer> JoinOrOpen(string room, RoomWish wish);
}
