using System.Numerics;
using Engine;
using Engine.Interface;
using Game.Core;
using Game.Interface;
using Game.Match;

namespace Game.Hud;

/// <summary>Names one's notable kills in the middle of the screen, one after the other.</summary>
public sealed class InGameEvents : HudPart
{
    const float PopUp = .5f, Fade = .5f, Pause = .5f;

    readonly Picture icon = new();
    readonly Label caption = Ui.Over("", Theme.Title, weight: Weight.Black);
    readonly Queue<string> waiting = new();
    Element banner = null!;
    Routine showing;

    protected override Element Layout() => new Element().At(.5f, 0, 0, 112, 420, 130).With(banner = new Element().Fill().Hidden().With(
        icon.At(.5f, 0, 0, 0, 84, 84), caption.At(.5f, 1)));

    protected override void Begin()
    {
        Player.GamePlayEventSync.Earned += one => Show(GamePlayEventSync.TitleOf(one));
        Player.PlayerDied += ResetAllValues;
        Match.RoundLimitReached += ResetAllValues;
    }

    void Show(string title)
    {
        waiting.Enqueue(title);
        if (!showing.Running) showing = Run(Banners());
    }

    /// <summary>What waits is never shown; the present banner plays to its end.</summary>
    public void ResetAllValues() => waiting.Clear();

    IEnumerator<Wait> Banners()
    {
        while (waiting.TryDequeue(out string? title))
        {
            icon.Sprite = "UI/" + title;
            caption.Set(Texts.Of(title).ToUpperInvariant());
            (banner.Active, banner.Alpha, banner.LocalScale) = (true, 1, new Vector3(.01f));
            World.Sound.Play("pickup", volume: .5f);
            World.Tweens.Scale(banner, Vector3.One, PopUp).With(Ease.OutElastic);
            yield return Wait.Seconds(PopUp);
            World.Tweens.Start(Fade, t => banner.Alpha = 1 - t, banner);
            yield return Wait.Seconds(Fade);
            banner.Active = false;
            yield return Wait.Seconds(Pause);
        }
    }
}
