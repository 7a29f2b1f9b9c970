using Engine;
using Game.Services;
using Network.Service;

namespace Game.Economy;

/// <summary>Announces each new invitation and friend request once, in the menu and in matches.</summary>
public sealed class InboxNotices(Notices notices) : Component
{
    readonly HashSet<long> known = [];
    bool hasInbox;

    protected override void OnStarted() => Bind(OnlineServices.Friends, AnnounceNew);

    void AnnounceNew()
    {
        foreach (var message in OnlineServices.Friends.Inbox)
        {
            // Friend requests that were already there at the start aren't announced again.
            bool isNews = message.Type == InboxMessageType.RoomInvitation || message.Type == InboxMessageType.FriendRequest && hasInbox;
            if (known.Add(message.Id) && isNews) notices.Announce(Announcement.Of(message));
        }
        hasInbox |= OnlineServices.Account.State == AccountState.SignedIn;
    }
}
