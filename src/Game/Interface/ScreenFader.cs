using Engine;
using Engine.Drawing;
using Engine.Interface;

namespace Game.Interface;

/// <summary>Fades the screen to black and back, to hide changes of panels or scenes.</summary>
public sealed class ScreenFader : Singleton<ScreenFader>
{
    const int CanvasOrder = 1000;

    readonly Box black = new(new(Colour.Hex(0)));
    Action? atStart, whenCovered, atEnd;
    Tween? running;

    /// <summary>The screen is fully visible.</summary>
    public bool IsClear => !black.Active;

    public static Canvas Build()
    {
        var canvas = new Canvas("fader", CanvasOrder) { Persistent = true };
        var fader = canvas.Attach(new ScreenFader());
        canvas.Add(fader.black.Fill().Faded(0).Hidden());
        return canvas;
    }

    /// <summary>
    /// Fades out and in again. If another fade is running, its remaining actions run first and the screen is covered again.
    /// </summary>
    public void StartFadeInOut(float fadeInTime, float fadeOutTime, Action? startAction = null, Action? midAction = null,
        Action? endAction = null)
    {
        running?.Cancel();
        atStart += startAction;
        whenCovered += midAction;
        atEnd += endAction;
        Tween? fadeOut = null;
        running = fadeOut = FadeToBlack(fadeInTime, () => RunOnce(ref atStart), () =>
        {
            RunOnce(ref whenCovered);
            if (running == fadeOut) running = FadeFromBlack(fadeOutTime, null, () => RunOnce(ref atEnd));    // another fade uncovers it
        });
    }

    /// <summary>Runs the action as soon as the screen is fully visible, at once if it is.</summary>
    public void WhenClear(Action action) { if (IsClear) action(); else atEnd += action; }

    static void RunOnce(ref Action? actions)
    {
        var current = actions;
        actions = null;                                            // fades requested by these actions belong to the next cycle
        current?.Invoke();
    }

    /// <summary>Covers the screen with black.</summary>
    public Tween FadeToBlack(float fadeInTime, Action? startAction = null, Action? endAction = null) =>
        Fade(1, fadeInTime, startAction, endAction);

    /// <summary>Uncovers the screen.</summary>
    public Tween FadeFromBlack(float fadeOutTime, Action? startAction = null, Action? endAction = null) =>
        Fade(0, fadeOutTime, startAction, () =>
        {
            endAction?.Invoke();
            black.Active = black.Alpha > 0;
        });

    Tween Fade(float to, float seconds, Action? startAction, Action? endAction)
    {
        float from = 0;
        var tween = World.Tweens.Start(seconds, t => black.Alpha = from + (to - from) * t, black).With(Ease.InQuad)
            .OnStart(() =>
            {
                from = black.Alpha;
                black.Active = true;
                startAction?.Invoke();
            });
        if (endAction is not null) tween.OnComplete(endAction);
        return tween;
    }
}
