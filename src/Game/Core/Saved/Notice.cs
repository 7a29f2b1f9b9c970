namespace Game.Core.Saved;

/// <summary>Reason for a notification.</summary>
public enum NoticeKind
{
    CrateUnlock = 7, DailyBonus = 8, WeaponRent = 11, NonPlaying24Hours = 12, WeaponUpgrade = 100,
}

/// <summary>Notification that is due at a given time. Some kinds refer to a gun.</summary>
public sealed record Notice(NoticeKind Kind, DateTime Due, int Gun = -1)
{
    public string Title => Kind switch
    {
        NoticeKind.WeaponUpgrade => $"{GunName} {Texts.Of("Upgraded")}",
        NoticeKind.WeaponRent => Texts.Of("Rent time for 1 is over.", new(GunId: Gun)),
        NoticeKind.CrateUnlock => Texts.Of("localN5"),
        NoticeKind.DailyBonus => Texts.Of("localN6"),
        _ => Texts.Of("localN1"),
    };

    public string Text => Texts.Of(Kind switch
    {
        NoticeKind.WeaponUpgrade => "localN4",
        NoticeKind.WeaponRent => "Rent again..!",
        NoticeKind.CrateUnlock => "Claim Your Free Gifts..!",
        NoticeKind.DailyBonus => "Free Gifts Available..!",
        _ => "Claim Bonus",
    });

    public string Picture => Kind switch
    {
        NoticeKind.WeaponUpgrade or NoticeKind.WeaponRent => $"GunImage/{Gun}",
        _ => "gift",
    };

    string GunName => Texts.Of(Tables.WeaponTable.Instance.Get(Gun).Name);
}
