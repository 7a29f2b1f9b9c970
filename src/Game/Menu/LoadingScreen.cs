using Engine;
using Engine.Interface;
using Game.Interface;

namespace Game.Menu;

/// <summary>Shows and hides the loading screen, behind a fade.</summary>
public sealed class LoadingScreen : Singleton<LoadingScreen>
{
    readonly LoadingPanel loadingPanel = new();

    /// <summary>Arena and text to show. They may be set after the screen is already open.</summary>
    string arenaName = "", message = "";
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

    /// <summary>
    /// Shows or hides the loading screen. <paramref name="action"/> runs while the screen is black, <paramref name="endAction"/> after
    /// the fade. Both also run if nothing has to change.
    /// </summary>
    /// <param name="cancel">Cancels loading, if that is possible.</param>
    public void SetVisible(bool isVisible, Action? action = null, float fadeInTime = .5f, float fadeOutTime = .5f,
        Action? endAction = null, string arena = "", string text = "", Action? cancel = null)
    {
        (arenaName, message, cancelLoading) = (arena, text, cancel);
        if (isVisible == IsRequested)
        {
            if (isVisible && ScreenFader.Instance is { IsClear: false } busy) busy.WhenClear(ShowAndRunActions);
            else ShowAndRunActions();
            return;
        }
        IsRequested = isVisible;
        if (ScreenFader.Instance is not { } fader || fadeInTime + fadeOutTime <= 0)
        {
            ShowAndRunActions();
            return;
        }
        fader.StartFadeInOut(fadeInTime, fadeOutTime, null, () =>
        {
            UpdatePanel();
            action?.Invoke();
        }, endAction);

        void ShowAndRunActions()
        {
            UpdatePanel();
            action?.Invoke();
            endAction?.Invoke();
        }
    }

    void UpdatePanel() { if (IsRequested) loadingPanel.Open(arenaName, message, cancelLoading); else loadingPanel.Close(); }
}
