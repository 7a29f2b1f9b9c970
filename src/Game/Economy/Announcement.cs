using Game.Core;
using Game.Core.Saved;
using Game.Services;
using Network.Service;

namespace Game.Economy;

/// <summary>A short message for the player, shown in the menu or among the messages of a running match.</summary>
/// <param name="Letter">The invitation or friend request it announces, if any.</param>
public sealed record Announcement(string Title, string Text, string Picture, string Sound = "pickup", InboxMessage? Letter = null,
    Notice? Notice = null)
{
    public static Announcement Of(Notice notice) => new(notice.Title, notice.Text, notice.Picture, Notice: notice);

    public static Announcement Of(InboxMessage message) => new(Texts.PlainName(message.FromName),
        Texts.Of(message.Type == InboxEntryType.RoomInvitation ? "invites you to a match" : "wants to be your friend"),
        "team", "InviteButton", message);
}
