namespace Game.Core.Saved;

public enum TypedNotification
{
    CrateUnlock = 7, DailyBonus = 8, WeaponRent = 11, NonPlaying24Hours = 12, WeaponUpgrade = 100,
}

/// <summary>Notification that is due at a given time. Some kinds refer to a gun.</summary>
public sealed record Notice(TypedNotification Kind, DateTime Due, int Gun = -1)
{
    public string Title => Kind switch
    {
        TypedNotification.WeaponUpgrade => $"{GunName} {Texts.Of("Upgraded")}",
        TypedNotification.WeaponRent => Texts.Of("Rent time for 1 is over.", new(GunId: Gun)),
        TypedNotification.CrateUnlock => Texts.Of("localN5"),
        TypedNotification.DailyBonus => Texts.Of("localN6"),
        _ => Texts.Of("localN1"),
    };

    public string Text => Texts.Of(Kind switch
    {
        TypedNotification.WeaponUpgrade => "localN4",
        TypedNotification.WeaponRent => "Rent again..!",
        TypedNotification.CrateUnlock => "Claim Your Free Gifts..!",
        TypedNotification.DailyBonus => "Free Gifts Available..!",
        _ => "Claim Bonus",
    });

    public string Picture => Kind switch
    {
        TypedNotification.WeaponUpgrade or TypedNotification.WeaponRent => $"GunImage/{Gun}",
        _ => "gift",
    };

    string GunName => Texts.Of(Tables.WeaponTable.Instance.GetWeaponUpgradeDataOf(Gun).Name);
}
