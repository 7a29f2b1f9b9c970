using Network.Service;
using Server.Players;
using Server.Data;

namespace Server.Post;

/// <summary>Friendships between players. Both must agree, and either can end it.</summary>
public sealed class Friends(Database data, Inbox letters, NewsStreams streams)
{
    /// <summary>Sends a friend request to the player with this number or unique name.</summary>
    public async Task<FriendAnswer> Ask(SignedInPlayer who, string name)
    {
        name = PlainText.Sanitize(name, Limits.LongestName);
        var found = await data.Read<string>(long.TryParse(name.Replace(" ", ""), out long number)
            ? "SELECT id FROM player WHERE number = @number" : "SELECT id FROM player WHERE lower(name) = lower(@name) LIMIT 3",
            new { name, number });
        found.Remove(who.Id);
        if (found.Count != 1) return found.Count == 0 ? FriendAnswer.Nobody : FriendAnswer.Several;
        var both = new { player = who.Id, friend = found[0] };
        if (await Know(who.Id, found[0])) return FriendAnswer.Already;
        // Both have sent a request: accept it.
        if (await data.ReadOne<long?>("SELECT id FROM letter WHERE receiver = @player AND sender = @friend AND type = 0",
            both) is { } asked)
            return await letters.Answer(who, asked, true) ? FriendAnswer.Asked : FriendAnswer.Nobody;
        await letters.RequestFriend(who.Id, found[0]);
        return FriendAnswer.Asked;
    }

    public async Task<bool> Know(string player, string friend) =>
        await data.ReadOne<string>("SELECT friend FROM friend WHERE player = @player AND friend = @friend",
            new { player, friend }) is not null;

    public async Task Part(string player, string friend)
    {
        await data.Write("DELETE FROM friend WHERE player = @player AND friend = @friend OR player = @friend AND friend = @player",
            new { player, friend });
        await streams.Notify([player, friend]);
    }

    /// <summary>Invites a friend to the room where the player is. False if they aren't friends, or the player is in no room.</summary>
    public async Task<bool> Invite(SignedInPlayer who, string friend)
    {
        if (!await Know(who.Id, friend) || await data.ReadOne<Place>("""
            SELECT r.name, r.mode FROM inside i JOIN room r ON r.name = i.room AND r.server = i.server WHERE i.player = @Id
            """, who) is not { } place) return false;
        await letters.InviteFriend(who.Id, friend, place.Name, place.Mode);
        return true;
    }

    sealed record Place(string Name, string Mode);
}
