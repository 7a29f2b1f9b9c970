using Engine.Interface;
using Game.Interface;

namespace Game.Hud;

/// <summary>Shows at a ladder that walking forward climbs it.</summary>
public sealed class LadderPrompt : HudPart
{
    public const float Height = 36;

    Element prompt = null!;

    protected override Element Layout() => new Element().Fill().With(
        prompt = new Pane(Theme.HudPanel, across: true, gap: 10) { Align = .5f, Size = new(0, Height) }.At(.5f, 1)
        .With(Ui.Space(4),
            new Picture("ladder", Theme.MutedText).Sized(22, 22), new KeyHint("Forward"), Ui.Text("Climb", 15, weight: Weight.Bold),
            Ui.Space(4))
        .Hidden());

    internal override void Arrange(bool isTouch, bool isPortrait) => PlaceAbovePrompts(prompt, isTouch, isPortrait, 0);

    protected override void OnFrame() => prompt.Active = Player.PlayerController.IsAtLadder;
}
