namespace Game.Core.Saved;

/// <summary>Reason for a notification.</summary>
public enum NoticeKind
{
    CrateUnlock = 7, DailyBonus = 8, WeaponRent = 11, NonPlaying24Hours = 12, WeaponUpgrade = 100,
}

/// <summary>Notification that is due at a given time. Some kinds refer to a gun.</summary>
public sealed record Notice(NoticeKind Kind, DateTime Due, int Gun = -1);
