using Network.Service;
using Server.Players;
using Server.Data;

namespace Server.Social;

/// <summary>Friendships between players. Both must agree, and either can end it.</summary>
public sealed class Friends(Database data, Inbox inbox, PlayerUpdateStreams streams)
{
    /// <summary>Sends a friend request to the player with this number or unique name.</summary>
    public async Task<FriendRequestResult> SendRequest(SignedInPlayer player, string name)
    {
        name = PlainText.Sanitize(name, Limits.LongestName);
        var found = await data.Read<string>(long.TryParse(name.Replace(" ", ""), out long number)
            ? "SELECT id FROM player WHERE number = @number" : "SELECT id FROM player WHERE lower(name) = lower(@name) LIMIT 3",
            new { name, number });
        found.Remove(player.Id);
        if (found.Count != 1) return found.Count == 0 ? FriendRequestResult.Nobody : FriendRequestResult.Several;
        var pair = new { player = player.Id, friend = found[0] };
        if (await AreFriends(player.Id, found[0])) return FriendRequestResult.Already;
        // Both have sent a request: accept it.
        if (await data.ReadOne<long?>("SELECT id FROM letter WHERE receiver = @player AND sender = @friend AND type = 0",
            pair) is { } theirRequest)
            return await inbox.Respond(player, theirRequest, true) ? FriendRequestResult.Asked : FriendRequestResult.Nobody;
        await inbox.RequestFriend(player.Id, found[0]);
        return FriendRequestResult.Asked;
    }

    public async Task<bool> AreFriends(string player, string friend) =>
        await data.ReadOne<string>("SELECT friend FROM friend WHERE player = @player AND friend = @friend",
            new { player, friend }) is not null;

    public async Task Remove(string player, string friend)
    {
        await data.Write("DELETE FROM friend WHERE player = @player AND friend = @friend OR player = @friend AND friend = @player",
            new { player, friend });
        await streams.Notify([player, friend]);
    }

    /// <summary>Invites a friend to the room where the player is. False if they aren't friends, or the player is in no room.</summary>
    public async Task<bool> Invite(SignedInPlayer player, string friend)
    {
        if (!await AreFriends(player.Id, friend) || await data.ReadOne<CurrentRoom>("""
            SELECT r.name, r.mode FROM inside i JOIN room r ON r.name = i.room AND r.server = i.server WHERE i.player = @Id
            """, player) is not { } room) return false;
        await inbox.InviteFriend(player.Id, friend, room.Name, room.Mode);
        return true;
    }

    sealed record CurrentRoom(string Name, string Mode);
}
