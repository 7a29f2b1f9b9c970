using System.Collections.ObjectModel;
using System.Net;

namespace Network;

/// <summary>A client's request to join a room.</summary>
/// <param name="Room">Name of the requested room.</param>
/// <param name="Protocol">Protocol number of the client's build.</param>
/// <param name="Ticket">Proof of access.</param>
public readonly record struct JoinAttempt(IPEndPoint From, string Room, int Protocol, byte[] Ticket);

/// <summary>Result of a join request: the room, or the reason for rejecting it.</summary>
/// <param name="Room">Name of the room that the client joins, or that is created for it.</param>
public sealed record JoinDecision(string Room, CloseReason? RejectedFor = null)
{
    /// <summary>Properties set by the server for this member, such as a verified name. The member can't change them.</summary>
    public IReadOnlyDictionary<string, string> Properties { get; init; } = ReadOnlyDictionary<string, string>.Empty;

    /// <summary>
    /// Chooses an open room for a client that accepts any. Called when the client arrives, since others may have come or left since its
    /// request. Null if none suits.
    /// </summary>
    public Func<Room?>? ChooseRoom { get; init; }

    /// <summary>Creates the room for its first member. Null if the client may only join an existing room.</summary>
    public Func<Room>? CreateRoom { get; init; } = static () => new Room(latestMatch: Random.Shared.Next(255));

    /// <summary>True if the arrival of this client ends the wait in a lobby.</summary>
    public bool StartsMatch { get; init; }

    /// <summary>True if the client stays in the room even while its game is frozen, since the room would close without it.</summary>
    public bool KeepsPlace { get; init; }

    internal int Protocol { get; init; }

    public static JoinDecision Reject(CloseReason why) => new("", why);
}

/// <summary>
/// Access control of a <see cref="RoomList"/>, and observer of its rooms. Called on the server's thread: return at once. Methods may change
/// the given room.
/// </summary>
public interface IRoomHooks
{
    JoinDecision ValidateJoin(in JoinAttempt attempt) => new(attempt.Room);

    /// <summary>Called when members or properties of a room have changed. A room without members is closed.</summary>
    void RoomChanged(Room room) { }

    /// <summary>
    /// Called when the only member of a room without a lobby starts its next match. Returns a match with others to which the member moves,
    /// or null to stay.
    /// </summary>
    Room? FindOthers(Room room) => null;

    /// <summary>Called when the connection of a client has ended that was allowed to join.</summary>
    void Disconnected(IPEndPoint from) { }

    /// <summary>Called when handling a message has failed. The member was disconnected.</summary>
    void MessageFailed(Exception problem) { }
}
