using Engine;
using Engine.Interface;
using Game.Interface;

namespace Game.Menu;

/// <summary>Shows and hides the loading screen, behind a fade.</summary>
public sealed class LoadingScreen : Singleton<LoadingScreen>
{
    const float FadeSeconds = .1f;

    readonly LoadingPanel loadingPanel = new();

    /// <summary>Arena to show. It may be set after the screen is already open.</summary>
    string arenaName = "";
    Action? cancelLoading;

    /// <summary>The last requested state. It may change while the screen is still fading out.</summary>
    public bool IsRequested { get; private set; }

    /// <summary>The loading screen is hidden and the fade is complete.</summary>
    public bool IsHidden => !IsRequested && ScreenFader.Instance is not { IsClear: false };

    /// <summary>The tip that was shown last.</summary>
    public string Tip => loadingPanel.Tip;

    public static Canvas Build()
    {
        var canvas = new Canvas("loading", order: 900) { Persistent = true, PortraitSize = MenuUi.PortraitSize };
        var manager = canvas.Attach(new LoadingScreen());
        canvas.Add(manager.loadingPanel.Build());
        return canvas;
    }

    /// <summary>Shows the loading screen, or the arena if it is already open.</summary>
    /// <param name="whenCovered">Runs before the screen appears.</param>
    /// <param name="afterwards">Runs after the fade.</param>
    /// <param name="cancel">Cancels loading, if that is possible.</param>
    public void Show(string arena = "", Action? whenCovered = null, Action? afterwards = null, Action? cancel = null,
        float fadeOut = FadeSeconds)
    {
        bool isOpen = IsRequested;
        (IsRequested, arenaName, cancelLoading) = (true, arena, cancel);
        if (isOpen) ScreenFader.WhenClear(UpdatePanel + whenCovered + afterwards);
        else ScreenFader.Cover(fadeOut, FadeSeconds, UpdatePanel + whenCovered, afterwards);
    }

    /// <summary>Hides the loading screen.</summary>
    /// <param name="whenCovered">Runs before the screen behind it appears.</param>
    public void Hide(Action? whenCovered = null, float fadeOut = FadeSeconds, float fadeIn = FadeSeconds)
    {
        if (!IsRequested) return;
        IsRequested = false;
        ScreenFader.Cover(fadeOut, fadeIn, UpdatePanel + whenCovered);
    }

    void UpdatePanel() { if (IsRequested) loadingPanel.Open(arenaName, cancelLoading); else loadingPanel.Close(); }
}
