using Engine;
using Engine.Interface;
using Game.Interface;

namespace Game.Menu;

/// <summary>Shows and hides the loading screen, behind a fade.</summary>
public sealed class LoadingScreen : Component
{
    public static LoadingScreen? Instance => World.Singleton<LoadingScreen>();

    readonly LoadingPanel loadingPanel = new();

    /// <summary>The last requested state. It may change while the screen is still fading out.</summary>
    bool wanted;

    /// <summary>Arena and text to show. They may be set after the screen is already open.</summary>
    string place = "", words = "";
    Action? goBack;

    public bool IsRequested => wanted;

    /// <summary>The loading screen is hidden and the fade is complete.</summary>
    public bool IsHidden => !wanted && ScreenFader.Instance is not { IsClear: false };

    public static Canvas Build()
    {
        var canvas = new Canvas("loading", order: 900) { Persistent = true };
        var manager = canvas.Attach(new LoadingScreen());
        canvas.Add(manager.loadingPanel.Build());
        return canvas;
    }

    protected override void OnCreated() => World.RegisterSingleton(this);

    /// <summary>
    /// Shows or hides the loading screen. <paramref name="action"/> runs while the screen is black, <paramref name="endAction"/> after
    /// the fade. Both also run if nothing has to change.
    /// </summary>
    /// <param name="back">Cancels loading, if that is possible.</param>
    public void SetVisible(bool isEnable, Action? action = null, float fadeInTime = .5f, float fadeOutTime = .5f,
        Action? endAction = null, string arena = "", string text = "", Action? back = null)
    {
        (place, words, goBack) = (arena, text, back);
        if (isEnable == wanted)
        {
            if (isEnable && ScreenFader.Instance is { IsClear: false } covering) covering.WhenClear(Go); else Go();
            return;
        }
        wanted = isEnable;
        if (ScreenFader.Instance is not { } fader || fadeInTime + fadeOutTime <= 0)
        {
            Go();
            return;
        }
        fader.StartFadeInOut(fadeInTime, fadeOutTime, null, () =>
        {
            Switch();
            action?.Invoke();
        }, endAction);

        void Go()
        {
            Switch();
            action?.Invoke();
            endAction?.Invoke();
        }
    }

    void Switch() { if (wanted) loadingPanel.Open(place, words, goBack); else loadingPanel.Close(); }

    public void DisableLoadingScreenAfter(float time) => After(time, () => SetVisible(false));
}
