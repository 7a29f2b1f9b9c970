using Engine;
using Engine.Interface;
using Game.Core;
using Game.Interface;

namespace Game.Hud;

/// <summary>The experience that a kill earns, popping up below the crosshair.</summary>
public sealed class KillRewardShower : HudPart
{
    readonly Queue<int> waiting = new();
    readonly Label amount = Ui.Over("", 28, Theme.Gold, Weight.Black);
    bool showing;

    protected override Element Layout() => new Element().Fill().With(amount.At(.5f, .62f, width: 300, height: 40).Hidden());

    protected override void Begin() =>
        Player.KilledEnemy += (_, _, head) => { waiting.Enqueue(head ? UpdateChecker.XpPerHeadShot : UpdateChecker.XpPerKill1); if (!showing) ShowNext(); };

    void ShowNext()
    {
        showing = waiting.TryDequeue(out int xp);
        if (!showing) return;
        amount.Set($"+{xp}XP");
        (amount.LocalScale, amount.Alpha, amount.Active) = (new(.01f), 1, true);
        World.Tweens.Scale(amount, System.Numerics.Vector3.One, .35f).With(Ease.OutBack);
        World.Tweens.Value(1, 0, .3f, a => amount.Alpha = a, amount).Delay(.9f).OnComplete(() => { amount.Active = false; ShowNext(); });
    }
}
