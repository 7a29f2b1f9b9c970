using Engine;
using Game.Services;
using Network.Service;

namespace Game.Economy;

/// <summary>
/// Announces each new invitation once, and one friend request every few minutes, since strangers can send them.
/// </summary>
public sealed class InboxNotices(Notices notices) : Component
{
    const double RequestPause = 180;

    readonly HashSet<long> known = [];
    double nextRequest;
    bool hasInbox;

    protected override void OnStarted() => Bind(OnlineServices.Friends, AnnounceNew);

    void AnnounceNew()
    {
        foreach (var message in OnlineServices.Friends.Inbox)
        {
            if (!known.Add(message.Id)) continue;
            // Friend requests that were already there at the start aren't announced again.
            bool isRequest = message.Type == InboxMessageType.FriendRequest && hasInbox && World.RealTime >= nextRequest;
            if (isRequest) nextRequest = World.RealTime + RequestPause;
            if (isRequest || message.Type == InboxMessageType.RoomInvitation) notices.Announce(Announcement.Of(message));
        }
        hasInbox |= OnlineServices.Account.State == OnlineState.SignedIn;
    }
}
