using Network.Service;
using Server.Players;
using Server.Data;

namespace Server.Social;

/// <summary>Friendships between players. Both must agree, and either can end it.</summary>
public sealed class Friends(Database data, Inbox inbox, PlayerUpdateStreams streams)
{
    sealed record Found(string Id, long Number);

    /// <summary>Sends a friend request to the player with this number or unique name. Also returns their number.</summary>
    public async Task<(FriendRequestResult Result, long Number)> SendRequest(SignedInPlayer player, string name)
    {
        name = PlainText.Sanitize(name, Limits.LongestName);
        var found = long.TryParse(name.Replace(" ", ""), out long number) ? await Find("number = @number") : [];
        // SQLite's lower() leaves umlauts as they are, so the name is also compared in both cases.
        if (found.Count == 0) found = await Find("lower(name) IN (lower(@name), lower(@capitals), lower(@small))");
        if (found is not [var friend]) return (found.Count == 0 ? FriendRequestResult.Nobody : FriendRequestResult.Several, 0);
        if (await AreFriends(player.Id, friend.Id)) return (FriendRequestResult.Already, 0);
        // Both have sent a request: accept it.
        if (await data.ReadOne<long?>("SELECT id FROM letter WHERE receiver = @player AND sender = @friend AND type = 0",
            new { player = player.Id, friend = friend.Id }) is { } theirRequest
            ? await inbox.Respond(player, theirRequest, true) != Inbox.Response.ListFull
            : await inbox.RequestFriend(player.Id, friend.Id)) return (FriendRequestResult.Asked, friend.Number);
        return (FriendRequestResult.Full, 0);

        Task<List<Found>> Find(string condition) => data.Read<Found>(
            $"SELECT id, number FROM player WHERE id <> @Id AND {condition} LIMIT 2",
            new { player.Id, name, number, capitals = name.ToUpperInvariant(), small = name.ToLowerInvariant() });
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
