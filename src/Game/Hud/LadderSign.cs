using Engine.Interface;
using Game.Interface;

namespace Game.Hud;

/// <summary>One stands at a ladder, or on it: walking forward leads up.</summary>
public sealed class LadderSign : HudPart
{
    const float Above = 96 + 84 + Gap;                             // what lies before one's feet has its place below

    Element sign = null!;

    protected override Element Layout() => new Element().Fill().With(
        sign = new Pane(Theme.Glance, across: true, gap: 10) { Align = .5f, Size = new(0, 36) }.At(.5f, 1, 0, -Above).With(Ui.Space(4),
            new Picture("ladder", Theme.Soft).Sized(22, 22), new KeyHint("Forward"), Ui.Text("Climb", 15, weight: Weight.Bold), Ui.Space(4))
        .Hidden());

    protected override void OnFrame() => sign.Active = Player.PlayerController.IsAtLadder;
}
