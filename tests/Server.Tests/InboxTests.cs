/*
 * Tests friend requests, gifts and online lists through the server's requests and news, without
 * the game's own services. Typically one player sends a request, another waits for news that
 * contains the message, and its ID is then used to answer under /letters. Two tests also write to
 * the database, one to let time pass and one to make a table unavailable. The latter runs its own
 * PlayerUpdateStreams, so it can close a stream and correct the presence list itself.
 */
using System.Data.Common;
using System.Net;
using Network.Service;
using Server;
using Server.Data;
using Server.Social;

namespace Tests;

public sealed class InboxTests : ServerTest
{
    [Fact]
    public async Task Messages_wait_for_offline_players_and_reach_online_players_immediately()
    {
        var (ann, ben) = (await SignIn("Ann"), await SignIn("Ben"));
        Assert.Equal(FriendRequestResult.Nobody, await ann.Client.Request<FriendRequestResult>("POST", "/friends", new FriendName("Bert")));
        // Names are found regardless of case. The repeated request gives the same answer, but Ben
        // must still get only one message.
        Assert.Equal(FriendRequestResult.Asked, await ann.Client.Request<FriendRequestResult>("POST", "/friends", new FriendName("ben")));
        Assert.Equal(FriendRequestResult.Asked, await ann.Client.Request<FriendRequestResult>("POST", "/friends", new FriendName("Ben")));

        // Starts waiting before Ben answers and is awaited afterwards, so the news has to reach a
        // player who is already listening.
        var annsNews = ann.WaitForNews(n => n.Friends is [{ Name: "Ben", IsOnline: true }]);
        var message = Assert.Single((await ben.WaitForNews(n => true)).Messages);
        Assert.Equal((InboxMessageType.FriendRequest, ann.Id, "Ann"), (message.Type, message.Sender, message.SenderName));
        var bensNews = ben.WaitForNews(n => n.Friends.Count == 1);
        await ben.Client.Request("POST", $"/letters/{message.Id}", new MessageResponse(true));
        await Task.WhenAll(annsNews, bensNews);
        // Friendship counts in both directions, although only Ann had asked.
        Assert.Equal(FriendRequestResult.Already, await ben.Client.Request<FriendRequestResult>("POST", "/friends", new FriendName("Ann")));

        // Ben ends the friendship, and it must disappear from Ann's list as well.
        await ben.Client.Request("DELETE", $"/friends/{ann.Id}");
        Assert.Empty((await ann.WaitForNews(n => true)).Friends);
    }

    [Fact]
    public async Task Players_can_not_answer_messages_of_others_or_invite_strangers()
    {
        var (ann, ben, eve) = (await SignIn("Ann"), await SignIn("Ben"), await SignIn("Eve"));
        await ann.Client.Request<FriendRequestResult>("POST", "/friends", new FriendName("Ben"));
        var message = (await ben.WaitForNews(n => n.Messages.Count == 1)).Messages[0];
        // The message exists, but Eve gets the same NotFound as for one that doesn't. The last
        // check shows that her attempt didn't use it up.
        Assert.Equal(HttpStatusCode.NotFound, (await Assert.ThrowsAsync<ServiceException>(
            () => eve.Client.Request("POST", $"/letters/{message.Id}", new MessageResponse(true)))).Status);
        Assert.Equal(HttpStatusCode.NotFound,
            (await Assert.ThrowsAsync<ServiceException>(() => eve.Client.Request("POST", $"/friends/{ben.Id}/invite"))).Status);
        Assert.Single((await ben.WaitForNews(n => true)).Messages);
    }

    [Fact]
    public async Task A_gift_stays_until_one_device_has_accepted_it()
    {
        var ann = await SignIn("Ann");
        var second = await SignIn(code: await ann.Client.Request<string>("POST", "/code"));
        Assert.Equal(1, await SendGift(ann.Number, "Thank you", 500, 3));
        var gift = Assert.Single((await ann.WaitForNews(n => true)).Messages);
        Assert.Equal((InboxMessageType.Gift, "Thank you", 500, 3), (gift.Type, gift.Text, gift.Cash, gift.Diamonds));

        // Two devices of one player send four answers at once. An accepted one counts 1 and a
        // NotFound counts 0, so a sum of 1 means the gift was handed out once. Any other error
        // fails the test.
        var taken = await Task.WhenAll(new[] { ann, second, ann, second }.Select(async device =>
        {
            try { await device.Client.Request("POST", $"/letters/{gift.Id}", new MessageResponse(true)); return 1; }
            catch (ServiceException gone) when (gone.Status == HttpStatusCode.NotFound) { return 0; }
        }));
        Assert.Equal(1, taken.Sum());
    }

    [Fact]
    public async Task Many_friend_requests_push_out_neither_gifts_nor_earlier_requests()
    {
        var (ann, ben) = (await SignIn("Ann"), await SignIn("Ben"));
        Assert.Equal(1, await SendGift(ann.Number, "Thank you", 500, 3));
        Assert.Equal(FriendRequestResult.Asked, await Ask(ben, "Ann"));
        // Starts at 1 because Ben's request is the first, so the loop fills the list exactly to
        // the limit and the next player gets Full.
        for (int i = 1; i < Limits.MaxFriendRequests; i++) Assert.Equal(FriendRequestResult.Asked, await Ask(await SignIn(), "Ann"));
        Assert.Equal(FriendRequestResult.Full, await Ask(await SignIn(), "Ann"));
        var messages = (await ann.WaitForNews(static _ => true)).Messages;
        // The gift is the one message beyond the request limit. It comes first and Ben's request
        // second, so later requests displaced neither.
        Assert.Equal((InboxMessageType.Gift, ben.Id, Limits.MaxFriendRequests + 1), (messages[0].Type, messages[1].Sender, messages.Count));
    }

    [Fact]
    public async Task Players_can_ask_somebody_who_has_declined_again_the_next_day()
    {
        var (ann, ben) = (await SignIn("Ann"), await SignIn("Ben"));
        await Ask(ben, "Ann");
        var request = (await ann.WaitForNews(static n => n.Messages.Count == 1)).Messages[0];
        await ann.Client.Request("POST", $"/letters/{request.Id}", new MessageResponse(false));
        Assert.Equal(FriendRequestResult.Asked, await Ask(ben, "Ann"));   // nobody learns that they were declined
        Assert.Empty((await ann.WaitForNews(static _ => true)).Messages);
        // Makes the declined request 90,000 seconds old, which is 25 hours and thus just over a
        // day. Without this, Ben's next request would again be answered with Asked but not
        // delivered.
        await using (var data = new Database(GameServer.DatabaseOf(Options))) await data.Write("UPDATE letter SET sent = sent - 90000");
        await Ask(ben, "Ann");
        Assert.Single((await ann.WaitForNews(static _ => true)).Messages);
    }

    static Task<FriendRequestResult> Ask(TestPlayer from, string name) =>
        from.Client.Request<FriendRequestResult>("POST", "/friends", new FriendName(name));

    [Fact]
    public async Task Players_are_listed_as_online_correctly_after_the_database_has_failed()
    {
        var ann = await SignIn("Ann");
        await using var data = new Database(GameServer.DatabaseOf(Options));
        // Registers a server under the ID that the streams below use. Its pulse lies ahead of the
        // present, so it doesn't become outdated while nothing renews it.
        await data.Write("INSERT INTO server (id, pulse) VALUES ('here', unixepoch('subsec') + 1000)");
        var streams = new PlayerUpdateStreams(data, "here");
        Task<List<string>> Online() => data.Read<string>("SELECT player FROM presence");

        var stream = streams.Read(ann.Id, default).GetAsyncEnumerator();
        // An async stream does nothing until its first item is requested, so this call is what
        // lists Ann as online.
        await stream.MoveNextAsync();
        await data.Write("DELETE FROM presence");
        // The stream is still open but its row is gone, so the correction has to add it again.
        await streams.CorrectPresence();
        Assert.Equal([ann.Id], await Online());

        await data.Write("ALTER TABLE presence RENAME TO unavailable");
        // Closing the stream should remove Ann's row, but the table can't be found under its name.
        // The row therefore survives, and Ann still seems online once the table is back.
        await Assert.ThrowsAnyAsync<DbException>(() => stream.DisposeAsync().AsTask());
        await data.Write("ALTER TABLE unavailable RENAME TO presence");
        Assert.Equal([ann.Id], await Online());
        // No stream is open for Ann any more, so this time the correction has to remove her row.
        await streams.CorrectPresence();
        Assert.Empty(await Online());
    }
}
