using Game.Core;

namespace Game.Services;

/// <summary>Somebody whom the player knows. Without a room he is in none that one could join.</summary>
public sealed record Friend(string Id, string Name, bool IsOnline, string Room = "", string RoomAbout = "");

public enum LetterKind { FriendRequest, RoomInvitation, Gift, News }

/// <summary>What waits for the player's answer. The room is that of an invitation, and the text then its mode.</summary>
public sealed record Letter(long Id, LetterKind Kind, string From, string FromName, string Text, DateTime Sent, string Room = "",
    Reward Gift = default);

/// <summary>The people whom the player knows, and what they have sent him.</summary>
public interface IFriends
{
    IReadOnlyList<Friend> All { get; }
    IReadOnlyList<Letter> Letters { get; }

    /// <summary>The player's server with its key, as others enter it; empty for this computer's own, which they can't reach.</summary>
    string ServerAddress { get; }

    /// <summary>Somebody came, went, wrote or answered.</summary>
    event Action? Changed;

    /// <summary>Asks whoever has this name, or this number, to be a friend.</summary>
    Task<string> Ask(string name);

    /// <summary>Into the room where the player is.</summary>
    Task<string> Invite(Friend friend);
    void Remove(Friend friend);

    /// <summary>Pay a gift before it is answered: the server forgets it as soon as the payment is on the disk.</summary>
    void Answer(Letter letter, bool accept);
}
