using System.Net;

namespace Network;

/// <summary>A client's request to join a room.</summary>
/// <param name="Room">Name of the requested room.</param>
/// <param name="Ticket">Proof of access.</param>
/// <param name="MemberCount">Number of members in that room; 0 if it doesn't exist yet.</param>
public readonly record struct JoinAttempt(IPEndPoint From, string Room, byte[] Ticket, int MemberCount);

/// <summary>Result of a join request: the room, or the reason for rejecting it.</summary>
public sealed record JoinDecision(string Room, CloseReason? RejectedFor = null)
{
    /// <summary>Properties set by the server for this member, such as a verified name. The member can't change them.</summary>
    public IReadOnlyDictionary<string, string>? Properties { get; init; }

    /// <summary>Creates the room for its first member.</summary>
    public Func<Room> CreateRoom { get; init; } = static () => new Room();

    internal int Protocol { get; init; }

    public static JoinDecision Reject(CloseReason why) => new("", why);
}

/// <summary>
/// Access control of a <see cref="RoomHost"/>, and observer of its rooms. Called on the server's thread: return at once. Methods may change
/// the given room.
/// </summary>
public interface IRoomHooks
{
    JoinDecision ValidateJoin(in JoinAttempt attempt) => new(attempt.Room);

    /// <summary>Called when members or properties of a room have changed. A room without members is closed.</summary>
    void RoomChanged(string name, Room room) { }

    /// <summary>Called when handling a message has failed. The member was disconnected.</summary>
    void MessageFailed(Exception problem) { }
}
