using Game.Core;
using Game.Core.Saved;
using Game.Core.Tables;
using Game.Services;
using Network.Service;

namespace Game.Economy;

/// <summary>A short message for the player, shown in the menu or among the messages of a running match.</summary>
/// <param name="Message">The invitation or friend request it announces, if any.</param>
public sealed record Announcement(string Title, string Text, string Picture, string Sound = "pickup", InboxMessage? Message = null,
    Notice? Notice = null)
{
    public static Announcement Of(Notice notice) => notice.Kind switch
    {
        NoticeKind.WeaponUpgrade => Make($"{Texts.Of(WeaponTable.Instance.Get(notice.Gun).Name)} {Texts.Of("Upgraded")}", "localN4",
            $"GunImage/{notice.Gun}"),
        NoticeKind.WeaponRent => Make(Texts.Of("Rent time for 1 is over.", new(GunId: notice.Gun)), WaysToGetBack(notice.Gun),
            $"GunImage/{notice.Gun}"),
        NoticeKind.CrateUnlock => Make(Texts.Of("localN5"), "Claim Your Free Gifts..!", "gift"),
        NoticeKind.DailyBonus => Make(Texts.Of("localN6"), "Free Gifts Available..!", "gift"),
        _ => Make(Texts.Of("localN1"), "Claim Bonus", "gift"),
    } with { Notice = notice };

    static Announcement Make(string title, string term, string picture) => new(title, Texts.Of(term), picture);

    /// <summary>Text about renting or buying a gun, empty if the player can't do either yet.</summary>
    static string WaysToGetBack(int gun)
    {
        var offers = GunShop.OffersIfNotOwned(gun);
        return offers.HasFlag(GunOffers.Buy) ? "Rent it or buy it." : offers.HasFlag(GunOffers.Rent) ? "Rent it." : "";
    }

    public static Announcement Of(InboxMessage message) => new(Texts.PlainName(message.FromName),
        Texts.Of(message.Type == InboxMessageType.RoomInvitation ? "invites you to a match" : "wants to be your friend"),
        "team", "InviteButton", message);
}
