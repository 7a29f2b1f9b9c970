using Engine.Interface;
using Game.Interface;

namespace Game.Hud;

/// <summary>Shows at a ladder that walking forward climbs it.</summary>
public sealed class LadderPrompt : HudPart
{
    Element prompt = null!;

    protected override Element Layout() => new Element().Fill().With(
        prompt = new Pane(Theme.HudPanel, across: true, gap: 10) { Align = .5f, Size = new(0, 36) }.At(.5f, 1)
        .With(Ui.Space(4),
            new Picture("ladder", Theme.MutedText).Sized(22, 22), new KeyHint("Forward"), Ui.Text("Climb", 15, weight: Weight.Bold),
            Ui.Space(4))
        .Hidden());

    /// <summary>It leaves room for the pickup prompt below.</summary>
    internal override void Arrange(bool isTouch, bool isPortrait) =>
        prompt.Offset = new(0, -PromptOffset(isTouch, isPortrait) - PickupPrompt.Height - Gap);

    protected override void OnFrame() => prompt.Active = Player.PlayerController.IsAtLadder;
}
