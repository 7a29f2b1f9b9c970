using Engine;
using Game.Core;
using Game.Core.Tables;
using Network.Service;

namespace Game.Services;

/// <summary>A friend of the player. Room is empty unless they are in one.</summary>
/// <param name="Outfit">Outfit of their fighter, or null if unknown.</param>
public sealed record Friend(string Id, string Name, bool IsOnline, string Room = "", string RoomAbout = "", Outfit? Outfit = null,
    bool IsInLobby = false);

/// <summary>Result of a friend request.</summary>
/// <param name="Problem"><see cref="Terms.Done"/> or the term of an error message.</param>
/// <param name="Player">Number of the player who was asked.</param>
public readonly record struct FriendRequest(string Problem, long Player = 0);

/// <summary>A message in the player's inbox. For invitations, Room is the room's id and Text the game mode.</summary>
public sealed record InboxMessage(long Id, InboxMessageType Type, string From, string FromName, string Text, DateTime Sent,
    string Room = "",
    Reward Gift = default);

/// <summary>Friends list and inbox.</summary>
public interface IFriends : INotifyChanged
{
    IReadOnlyList<Friend> All { get; }
    IReadOnlyList<InboxMessage> Inbox { get; }

    /// <summary>Server address with its key, for friends to enter.</summary>
    string ServerAddress { get; }

    /// <summary>Sends a friend request to a player's name or number.</summary>
    Task<FriendRequest> SendRequest(string name);

    /// <summary>Invites a friend to the player's current room.</summary>
    Task<string> Invite(Friend friend);
    void Remove(Friend friend);

    /// <summary>
    /// Answers a message. Returns <see cref="Terms.Done"/> or the term of an error message. Pay gifts first: the server deletes them as
    /// soon as the payment is saved.
    /// </summary>
    Task<string> Answer(InboxMessage message, bool accept);
}
