using System.Numerics;
using Engine;
using Engine.Interface;
using Game.Core;
using Game.Interface;

namespace Game.Hud;

/// <summary>What a kill earns, popping up below the crosshair. Kills that come while one is shown wait in line.</summary>
public sealed class KillRewardShower : HudPart
{
    const float StartDelay = .1f, StepTime = .3f, MaxScale = 2, MidScale = .7f;

    readonly Label text = Ui.Over("", 21, Theme.Gold, Weight.Black);
    int waiting;

    protected override Element Layout() => new Element().At(.5f, .5f, 0, 92, 10, 10).With(text.Hidden().Fill());

    protected override void Begin() => Player.KilledEnemy += (_, _, headShot) => ShowKillReward(headShot);

    public void ShowKillReward(bool isHeadShot) { if (waiting++ == 0) Run(PopUps(isHeadShot)); }

    IEnumerator<Wait> PopUps(bool isHeadShot)
    {
        text.Set($"+{(isHeadShot ? UpdateChecker.XpPerHeadShot : UpdateChecker.XpPerKill1)}XP");
        for (; waiting > 0; waiting--)
        {
            yield return Wait.Seconds(StartDelay);
            (text.Active, text.Alpha, text.LocalScale) = (true, 1, new(.01f));
            Grow(MaxScale, 0, Ease.OutQuad);
            Grow(MidScale, StepTime, Ease.OutQuad);
            Grow(1, StepTime * 2, Ease.OutBack);
            yield return Wait.Seconds(StepTime * 3 + .2f);
            World.Tweens.Start(.15f, t => text.Alpha = 1 - t, text);
            yield return Wait.Seconds(.16f);
            text.Active = false;
        }
    }

    void Grow(float to, float after, Ease ease) => World.Tweens.Scale(text, new Vector3(to), StepTime).Delay(after).With(ease);
}
