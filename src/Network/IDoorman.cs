using System.Net;

namespace Network;

/// <summary>Somebody wants to come in.</summary>
/// <param name="Room">The name by which he asks for it.</param>
/// <param name="Ticket">Whatever proves that he may.</param>
/// <param name="Present">How many are in that room; 0 when there is none yet.</param>
public readonly record struct Knock(IPEndPoint From, string Room, byte[] Ticket, int Present);

/// <summary>What becomes of a knock: into which room, or why not.</summary>
public sealed record Admission(string Room, Ending? Refused = null)
{
    /// <summary>What everybody may know of him and he can't change: his name, when somebody has checked it.</summary>
    public IReadOnlyDictionary<string, string>? Gives { get; init; }

    /// <summary>Makes the room when he is the first.</summary>
    public Func<Room> Opens { get; init; } = static () => new Room();

    internal int Protocol { get; init; }

    public static Admission No(Ending why) => new("", why);
}

/// <summary>
/// Decides who comes into which room, and hears what becomes of the rooms. The server calls it on its own thread, between two
/// messages: it must answer at once, and may change the room that it is given.
/// </summary>
public interface IDoorman
{
    Admission Admit(in Knock knock) => new(knock.Room);

    /// <summary>Somebody came or went, or something that is known of the room has changed; with nobody in it, it is closed.</summary>
    void Changed(string name, Room room) { }

    /// <summary>A member's message could not be handled; he has been sent away.</summary>
    void Failed(Exception problem) { }
}
