using System.Net;
using Engine;
using Game.Core;
using Game.Core.Tables;
using Network;
using Network.Service;

namespace Game.Services.Server;

/// <summary>Friends list and inbox, as last received from the server.</summary>
sealed class FriendList(ServiceConnection connection) : Component, IFriends
{
    public IReadOnlyList<Friend> All { get; private set; } = [];
    public IReadOnlyList<InboxMessage> Inbox { get; private set; } = [];
    public string ServerAddress => (connection.Server.Address is { } chosen ? ForOthers(SelectedServer.WithPinnedKey(chosen))
        : LocalServerFile.FindForOthers(LocalServerFile.Folder))?.ToString() ?? "";
    public event Action? Changed;

    static readonly IPAddress internet = IPAddress.Parse("203.0.113.1"); // any public address, nothing is sent to it

    /// <summary>Owners of a server may play on the same computer and enter "localhost", which leads others to their own computer.</summary>
    static ServerAddress ForOthers(ServerAddress server)
    {
        bool isHere = server.HostName == "localhost" || IPAddress.TryParse(server.HostName, out var host) && IPAddress.IsLoopback(host);
        return isHere && Transport.LocalAddressTowards(internet) is { } own ? server with { Host = $"{own}" } : server;
    }

    protected override void OnCreated() => connection.News += OnNews;

    void OnNews(News news)
    {
        All = [.. news.Friends.Select(static f => new Friend(f.Id, NameOf(f.Name), f.IsOnline, f.Room, f.Mode, Outfit.Read(f.Outfit),
            f.IsInLobby))];
        Inbox = [.. news.Messages.Select(static l => new InboxMessage(l.Id, l.Type, l.Sender, NameOf(l.SenderName), l.Text,
            DateTimeOffset.FromUnixTimeSeconds((long)l.Sent).LocalDateTime, l.Room, new(0, l.Cash, l.Gold, l.Diamonds)))];
        Changed?.Invoke();
    }

    /// <summary>Names can consist of invisible letters.</summary>
    static string NameOf(string sent) => sent != "" && Texts.PlainName(sent) == "" ? "?" : sent;

    public async Task<FriendRequest> SendRequest(string name)
    {
        try
        {
            var (result, player) = await connection.RequestFriend(name);
            return new(result switch
            {
                FriendRequestResult.Asked => Terms.Done,
                FriendRequestResult.Nobody => Terms.NobodyOfThatName,
                FriendRequestResult.Several => Terms.SeveralOfThatName,
                FriendRequestResult.Full => Terms.FriendsFull,
                _ => Terms.FriendsAlready,
            }, player);
        }
        catch (ServiceException refused) { return new(SelectedServer.TermOf(refused)); }
    }

    public async Task<string> Invite(Friend friend)
    {
        try { await connection.Request("POST", $"/friends/{friend.Id}/invite"); }
        catch (ServiceException refused) { return refused.Status is null ? Terms.NoServer : Terms.Later; }
        return Terms.Done;
    }

    public void Remove(Friend friend) => IgnoreErrors(connection.Request("DELETE", $"/friends/{friend.Id}"));

    /// <summary>Removes the message from the list immediately. It reappears if the request fails.</summary>
    public async Task<string> Answer(InboxMessage message, bool accept)
    {
        Inbox = [.. Inbox.Where(l => l != message)];
        Changed?.Invoke();
        try
        {
            if (message.Type == InboxMessageType.Gift) await ProgressUploader.WaitUntilSaved(); // the server deletes the gift
            await connection.Request("POST", $"/letters/{message.Id}", new MessageResponse(accept));
            return Terms.Done;
        }
        catch (ServiceException gone) when (gone.Status == HttpStatusCode.NotFound) { return Terms.Done; } // answered elsewhere
        catch (ServiceException refused)
        {
            if (!Inbox.Contains(message)) Inbox = [message, .. Inbox];
            Changed?.Invoke();
            return refused.Status == HttpStatusCode.Conflict ? Terms.FriendsFull : SelectedServer.TermOf(refused);
        }
    }

    static async void IgnoreErrors(Task request)
    {
        try { await request; }
        catch (ServiceException) { }                              // the next update restores the list
    }
}
