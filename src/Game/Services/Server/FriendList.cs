using Engine;
using Network.Service;

namespace Game.Services.Server;

/// <summary>Friends list and inbox, as last received from the server.</summary>
sealed class FriendList(ServiceConnection connection) : Component, IFriends
{
    public IReadOnlyList<Friend> All { get; private set; } = [];
    public IReadOnlyList<InboxMessage> Inbox { get; private set; } = [];
    public string ServerAddress => connection.SelectedServer is { } chosen ? ServiceConnection.WithPinnedKey(chosen).ToString() : "";
    public event Action? Changed;

    protected override void OnCreated() => connection.News += OnNews;

    void OnNews(News news)
    {
        All = [.. news.Friends.Select(static f => new Friend(f.Id, f.Name, f.IsOnline, f.Room, f.Mode))];
        Inbox = [.. news.Letters.Select(static l => new InboxMessage(l.Id, (InboxMessageKind)l.Type, l.Sender, l.SenderName, l.Text,
            DateTimeOffset.FromUnixTimeSeconds((long)l.Sent).LocalDateTime, l.Room, new(0, l.Cash, l.Gold, l.Diamonds)))];
        Changed?.Invoke();
    }

    public async Task<string> SendRequest(string name)
    {
        try
        {
            return await connection.Request<FriendRequestResult>("POST", "/friends", new FriendName(name)) switch
            {
                FriendRequestResult.Asked => Terms.Done,
                FriendRequestResult.Nobody => Terms.NobodyOfThatName,
                FriendRequestResult.Several => Terms.SeveralOfThatName,
                _ => Terms.FriendsAlready,
            };
        }
        catch (ServiceException refused) { return ServiceConnection.TermOf(refused); }
    }

    public async Task<string> Invite(Friend friend)
    {
        try { await connection.Request("POST", $"/friends/{friend.Id}/invite"); }
        catch (ServiceException refused) { return refused.Status is null ? Terms.NoServer : Terms.Later; }
        return Terms.Done;
    }

    public void Remove(Friend friend) => IgnoreErrors(connection.Request("DELETE", $"/friends/{friend.Id}"));

    /// <summary>Removes the message from the list immediately. It reappears if the request fails.</summary>
    public void Answer(InboxMessage message, bool accept)
    {
        Inbox = [.. Inbox.Where(l => l != message)];
        Changed?.Invoke();
        IgnoreErrors(Respond());

        async Task Respond()
        {
            if (message.Kind == InboxMessageKind.Gift) await ProgressSync.WaitUntilSaved(); // the server deletes the gift
            await connection.Request("POST", $"/letters/{message.Id}", new MessageResponse(accept));
        }
    }

    static async void IgnoreErrors(Task request)
    {
        try { await request; }
        catch (ServiceException) { }                              // the next update restores the list
    }
}
