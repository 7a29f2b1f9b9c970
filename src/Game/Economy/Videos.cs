using Engine;
using Game.Core;
using Game.Services;

namespace Game.Economy;

/// <summary>Rewarded videos. Closing one early pays nothing. If none is available, the player can try again.</summary>
public static class Videos
{
    static readonly PerWorld<Action<Action>?> unavailable = new();

    /// <summary>Raised when no video is available. The argument is a retry for the same reward.</summary>
    public static event Action<Action>? Unavailable { add => unavailable.Value += value; remove => unavailable.Value -= value; }

    /// <summary>Time until the next video that pays money or a gift, or zero.</summary>
    public static TimeSpan GiftWait => GameClock.Until(DataManager.Instance!.Device.NextGiftVideo);

    /// <summary>True if a video that pays money or a gift is available.</summary>
    public static bool HasGift => GiftWait == TimeSpan.Zero && OnlineServices.Adverts.IsReady;

    /// <summary>Shows a video that pays money or a gift. The next one is available after a few minutes.</summary>
    public static void WatchForGift(string tag, Action pay)
    {
        if (GiftWait > TimeSpan.Zero) unavailable.Value?.Invoke(() => WatchForGift("Retry", pay));
        else Watch(tag, () =>
        {
            DataManager.Instance!.Device.NextGiftVideo = GameClock.In(GameBalance.MinutesBetweenVideos);
            pay();
        });
    }

    /// <summary>Shows a video and pays once if it was watched to the end.</summary>
    public static void Watch(string tag, Action pay)
    {
        bool paid = false;
        OnlineServices.Adverts.Show(tag, () =>
        {
            if (paid) return;
            paid = true;
            pay();
        }, () => unavailable.Value?.Invoke(() => Watch("Retry", pay)));
    }
}
