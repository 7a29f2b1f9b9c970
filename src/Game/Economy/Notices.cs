using Engine;
using Game.Core;
using Game.Core.Saved;

namespace Game.Economy;

/// <summary>
/// Announces events such as finished upgrades. Each saved notice has a time. If the game isn't
/// running then, it is shown at the next start.
/// </summary>
public sealed class Notices : Singleton<Notices>
{
    const int ReminderMinutes = 24 * 60;

    static List<Notice> Scheduled => DataManager.Instance!.GameData.Notices;

    public event Action<Announcement>? Announced;

    /// <summary>Raised when the reason of a notice is gone, for announcements that still wait or are visible.</summary>
    public event Action<NoticeKind, int>? Cancelled;

    protected override void OnStarted() => Run(Watch());

    public void Announce(Announcement announcement) => Announced?.Invoke(announcement);

    /// <summary>
    /// Schedules a notice, replacing an earlier one of the same kind for the same gun. The caller saves it together with the event.
    /// </summary>
    public static void Schedule(NoticeKind kind, double minutes, int gun = -1)
    {
        Cancel(kind, gun);
        Scheduled.Add(new(kind, GameClock.In(minutes), gun));
    }

    public static void Cancel(NoticeKind kind, int gun = -1)
    {
        Scheduled.RemoveAll(n => n.Kind == kind && n.Gun == gun);
        Instance?.Cancelled?.Invoke(kind, gun);
    }

    IEnumerator<Wait> Watch()
    {
        yield return Wait.Seconds(1);                             // all listeners have subscribed by then
        AnnounceDue();
        Schedule(NoticeKind.NonPlaying24Hours, ReminderMinutes);
        while (true)
        {
            yield return Wait.Seconds(1);
            AnnounceDue();
        }
    }

    void AnnounceDue()
    {
        var now = GameClock.Now;
        for (int i = 0; i < Scheduled.Count; i++)
        {
            if (Scheduled[i] is var notice && notice.Due > now) continue;
            Scheduled.RemoveAt(i--);
            Announce(Announcement.Of(notice));
        }
    }
}
