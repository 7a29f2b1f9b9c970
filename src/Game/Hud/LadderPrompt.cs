using Engine.Interface;
using Game.Interface;

namespace Game.Hud;

/// <summary>Shows at a ladder that walking forward climbs it.</summary>
public sealed class LadderPrompt : HudPart
{
    const float Above = 96 + 84 + Gap;                             // leaves room for the pickup prompt below

    Element sign = null!;

    protected override Element Layout() => new Element().Fill().With(
        sign = new Pane(Theme.HudGround, across: true, gap: 10) { Align = .5f, Size = new(0, 36) }.At(.5f, 1, 0, -Above).With(Ui.Space(4),
            new Picture("ladder", Theme.Soft).Sized(22, 22), new KeyHint("Forward"), Ui.Text("Climb", 15, weight: Weight.Bold), Ui.Space(4))
        .Hidden());

    protected override void OnFrame() => sign.Active = Player.PlayerController.IsAtLadder;
}
