using Engine;
using Engine.Interface;
using Game.Interface;
using Game.Match;

namespace Game.Hud;

/// <summary>Celebrates notable kills, one after another: a picture and its title pop up and fade.</summary>
public sealed class InGameEvents : HudPart
{
    readonly Queue<Accomplishment> waiting = new();
    readonly Picture icon = new();
    readonly Label title = Ui.Over("", 26, weight: Weight.Black);
    Element banner = null!;
    bool showing;

    protected override Element Layout() => new Element().Fill().With(
        banner = new Element().At(.5f, .2f, width: 420, height: 130).With(icon.At(.5f, 0, width: 84, height: 84), title.At(.5f, 1, width: 420, height: 36)).Hidden());

    protected override void Begin()
    {
        Player.GamePlayEventSync.Earned += one => { waiting.Enqueue(one); if (!showing) ShowNext(); };
        Player.PlayerDied += waiting.Clear;
        Match.RoundLimitReached += waiting.Clear;
    }

    void ShowNext()
    {
        showing = waiting.TryDequeue(out var one);
        if (!showing) return;
        string name = GamePlayEventSync.TitleOf(one);
        icon.Sprite = "UI/" + name;
        title.Set(name.ToUpperInvariant());
        banner.LocalScale = new(.01f);
        banner.Alpha = 1;
        banner.Active = true;
        World.Sound.Play("pickup", volume: .5f);
        World.Tweens.Scale(banner, System.Numerics.Vector3.One, .5f).With(Ease.OutElastic);
        World.Tweens.Value(1, 0, .5f, a => banner.Alpha = a, banner).Delay(.75f).OnComplete(() => { banner.Active = false; After(.25f, ShowNext); });
    }
}
