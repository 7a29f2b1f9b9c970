using Engine;
using Game.Services;

namespace Game.Economy;

/// <summary>Rewarded videos. Closing one early pays nothing. If none is available, the player can try again.</summary>
public static class Videos
{
    static readonly PerWorld<Action<Action>?> unavailable = new();

    /// <summary>Raised when no video is available. The argument is a retry for the same reward.</summary>
    public static event Action<Action>? Unavailable { add => unavailable.Value += value; remove => unavailable.Value -= value; }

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
