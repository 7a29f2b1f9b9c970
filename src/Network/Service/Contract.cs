using System.Text.Json.Serialization;

namespace Network.Service;

/// <summary>Limits of the service protocol, used by the game and the server.</summary>
public static class Limits
{
    /// <summary>Version of the service protocol. Increase it with every incompatible change.</summary>
    public const int Version = 2;

    public const int Port = 47800;

    /// <summary>Players in a room.</summary>
    public const int MaxPlaces = 8;
    public const int LongestName = 16, MaxRoomNameLength = 48, MaxBodyBytes = 65_536;

    /// <summary>Maximum size of a player's progress as JSON, in bytes, for a request and for an account.</summary>
    public const int MaxProgressBytes = 250_000;
    public const int MaxProperties = 12, MaxPropertyLength = RoomMessage.LongestText;

    /// <summary>A ticket contains the settings for a new room, and must fit into one datagram with the rest of a join request.</summary>
    public const int MaxTicketBytes = 1050;
    public const int MaxFriends = 200, MaxFriendRequests = 50, MaxEvents = 100, MaxEventLength = 40, MaxTeamWins = 30;
}

/// <summary>The server's response to a new client. The challenge is valid for a minute.</summary>
/// <param name="Home">Id of the database. Servers that share a database have the same players.</param>
/// <param name="Provider">Name of the external sign-in provider, or empty.</param>
public sealed record Hello(int Version, string Home, string Challenge, string Provider);

/// <summary>Signs in with a device's key. With a code, the device is added to the account that created the code.</summary>
/// <param name="Begins">Creates an account if the key is unknown.</param>
public sealed record SignIn(byte[] Key, string Challenge, byte[] Signature, bool Begins, string Code = "");
/// <param name="HasProvider">True if the account is linked to the external sign-in provider.</param>
public sealed record SignedIn(string Token, string Player, long Number, bool HasProvider = false);

/// <summary>
/// Starts a sign-in with an external provider. The game waits for the resulting code on the port, and only this key can use it.
/// </summary>
public sealed record ProviderSignInRequest(byte[] Key, int Port);

/// <summary>All progress of a player on the server. The revision increases with each change.</summary>
public sealed record ProgressAnswer(long Revision, Dictionary<string, ProgressEntry> Entries);

public enum RoomRequestType { Quick, Open, Join, JoinOrOpen }

/// <summary>Request to find or create a room. The properties are those of a new room.</summary>
/// <param name="Name">Name of the room, except for quick play.</param>
/// <param name="Guest">Name of a player without an account.</param>
/// <param name="Skill">The player's average kills per game. Quick play finds rooms with a skill between <c>From</c> and <c>To</c>.</param>
/// <param name="Protocol">Protocol number of the client's build, see <see cref="JoinRequest"/>. Quick play only finds rooms with the same
/// number.</param>
/// <param name="IsNew">True if quick play must open a new room, because the match in the last one didn't run.</param>
public sealed record RoomRequest(RoomRequestType Act, string Name = "", string Guest = "", string Mode = "", int Skill = 1, int From = 0,
    int To = int.MaxValue,
    int Places = Limits.MaxPlaces, bool IsListed = true, Dictionary<string, string>? Properties = null, int Protocol = 0,
    bool IsNew = false);

/// <summary>
/// Access to a room: a ticket for one connection, and the key that encrypts it. If the address has no host, the room is on the server that
/// sent this.
/// </summary>
public sealed record RoomAccess(string Room, string Address, byte[] Ticket, byte[] Key);

public sealed record FriendName(string Name);
public enum FriendRequestResult { Asked, Nobody, Several, Already, Full }

/// <summary>A friend in the friend list, with the room where they are and its mode.</summary>
/// <param name="Outfit">Character and texture, or empty if unknown.</param>
public sealed record FriendRow(string Id, string Name, bool IsOnline, string Room, string Mode, string Outfit = "",
    bool IsInLobby = false);

public enum InboxMessageType { FriendRequest, RoomInvitation, Gift, News }
public sealed record MessageRow(long Id, InboxMessageType Type, string Sender, string SenderName, string Text, double Sent, string Room,
    int Cash, int Gold, int Diamonds);
public sealed record MessageResponse(bool Accept);

/// <summary>A player's unanswered messages, friends, and revision of their progress. Sent whenever one of them has changed.</summary>
public sealed record News([property: JsonPropertyName("letters")] List<MessageRow> Messages, List<FriendRow> Friends, long Revision);

public sealed record RankEntry(string Player, string Name, int Country, long Score, string Outfit = "");

/// <summary>A leaderboard: the best entries, and the rank and score of the requesting player. The rank is 0 without a score.</summary>
public sealed record RankTable(List<RankEntry> Best, int Own, long Score);

/// <summary>Number of rounds that the player's team has won since the last report.</summary>
public sealed record TeamWins(int Rounds);

public sealed record GameEvent(string Name, string Parameter, string Value);

[JsonSourceGenerationOptions(PropertyNamingPolicy = JsonKnownNamingPolicy.CamelCase, RespectNullableAnnotations = true)]
[JsonSerializable(typeof(Hello)), JsonSerializable(typeof(SignIn)), JsonSerializable(typeof(SignedIn)),
    JsonSerializable(typeof(ProviderSignInRequest))]
[JsonSerializable(typeof(Dictionary<string, ProgressEntry>)), JsonSerializable(typeof(ProgressAnswer)),
    JsonSerializable(typeof(RoomRequest)),
    JsonSerializable(typeof(RoomAccess))]
[JsonSerializable(typeof(FriendName)), JsonSerializable(typeof(FriendRequestResult)), JsonSerializable(typeof(MessageResponse)),
    JsonSerializable(typeof(News))]
[JsonSerializable(typeof(RankTable)), JsonSerializable(typeof(TeamWins)), JsonSerializable(typeof(List<GameEvent>)),
    JsonSerializable(typeof(string))]
public sealed partial class ServiceJson : JsonSerializerContext;
