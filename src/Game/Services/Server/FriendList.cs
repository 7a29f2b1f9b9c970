using Engine;
using Network.Service;

namespace Game.Services.Server;

/// <summary>Friends list and inbox, as last received from the server.</summary>
sealed class FriendList(ServiceConnection link) : Component, IFriends
{
    public IReadOnlyList<Friend> All { get; private set; } = [];
    public IReadOnlyList<InboxMessage> Letters { get; private set; } = [];
    public string ServerAddress => link.Chosen is { } chosen ? ServiceConnection.Known(chosen).ToString() : "";
    public event Action? Changed;

    protected override void OnCreated() => link.News += Hear;

    void Hear(News news)
    {
        All = [.. news.Friends.Select(static f => new Friend(f.Id, f.Name, f.IsOnline, f.Room, f.Mode))];
        Letters = [.. news.Letters.Select(static l => new InboxMessage(l.Id, (InboxMessageKind)l.Type, l.Sender, l.SenderName, l.Text,
            DateTimeOffset.FromUnixTimeSeconds((long)l.Sent).LocalDateTime, l.Room, new(0, l.Cash, l.Gold, l.Diamonds)))];
        Changed?.Invoke();
    }

    public async Task<string> Ask(string name)
    {
        try
        {
            return await link.Ask<FriendAnswer>("POST", "/friends", new FriendName(name)) switch
            {
                FriendAnswer.Asked => Terms.Done,
                FriendAnswer.Nobody => Terms.NobodyOfThatName,
                FriendAnswer.Several => Terms.SeveralOfThatName,
                _ => Terms.FriendsAlready,
            };
        }
        catch (ServiceException refused) { return ServiceConnection.TermOf(refused); }
    }

    public async Task<string> Invite(Friend friend)
    {
        try { await link.Tell("POST", $"/friends/{friend.Id}/invite"); }
        catch (ServiceException refused) { return refused.Status is null ? Terms.NoServer : Terms.Later; }
        return Terms.Done;
    }

    public void Remove(Friend friend) => Quietly(link.Tell("DELETE", $"/friends/{friend.Id}"));

    /// <summary>Removes the message from the list immediately. It reappears if the request fails.</summary>
    public void Answer(InboxMessage letter, bool accept)
    {
        Letters = [.. Letters.Where(l => l != letter)];
        Changed?.Invoke();
        Quietly(Tell());

        async Task Tell()
        {
            if (letter.Kind == InboxMessageKind.Gift) await ProgressSync.Written();      // the server deletes the gift
            await link.Tell("POST", $"/letters/{letter.Id}", new LetterAnswer(accept));
        }
    }

    static async void Quietly(Task telling)
    {
        try { await telling; }
        catch (ServiceException) { }                              // the next update restores the list
    }
}
