using Engine;
using Engine.Drawing;
using Engine.Interface;

namespace Game.Interface;

/// <summary>Fades the screen to black and back, to hide changes of panels or scenes.</summary>
public sealed class ScreenFader : Singleton<ScreenFader>
{
    const int CanvasOrder = 1000;

    readonly Box black = new(new(Colour.Hex(0)));
    Action? whenCovered, whenClear;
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
    /// Fades to black, runs the first action, fades back and runs the second one. If another fade is running, its remaining actions run
    /// first and the screen is covered again. Without a fader, as in the tests of single screens, both actions run at once.
    /// </summary>
    public static void Cover(float fadeOut, float fadeIn, Action action, Action? afterwards = null)
    {
        if (Instance is { } fader) fader.Begin(fadeOut, fadeIn, action, afterwards); else (action + afterwards)();
    }

    void Begin(float fadeOut, float fadeIn, Action action, Action? afterwards)
    {
        running?.Cancel();
        whenCovered += action;
        whenClear += afterwards;
        Tween? toBlack = null;
        running = toBlack = Fade(1, fadeOut, () =>
        {
            RunOnce(ref whenCovered);
            if (running == toBlack) running = Fade(0, fadeIn, End); // another fade uncovers it
        });
    }

    void End()
    {
        RunOnce(ref whenClear);
        black.Active = black.Alpha > 0;
    }

    /// <summary>Runs the action as soon as the screen is fully visible, at once if it is.</summary>
    public static void WhenClear(Action action) { if (Instance is { IsClear: false } fader) fader.whenClear += action; else action(); }

    static void RunOnce(ref Action? actions)
    {
        var current = actions;
        actions = null;                                            // fades requested by these actions belong to the next cycle
        current?.Invoke();
    }

    /// <summary>Covers the screen with black.</summary>
    public void FadeToBlack(float seconds, Action afterwards) => Fade(1, seconds, afterwards);

    Tween Fade(float to, float seconds, Action afterwards)
    {
        float from = 0;
        return World.Tweens.Start(seconds, t => black.Alpha = from + (to - from) * t, black).With(Ease.InQuad)
            .OnStart(() => (from, black.Active) = (black.Alpha, true)).OnComplete(afterwards);
    }
}
