using Engine.Interface;
using Game.Core;
using Game.Interface;
using Game.Menu;

namespace Game.Hud;

/// <summary>
/// Shows beginners the tip of the loading screen until weapons are ready for the first time, because arenas load too quickly to read it.
/// </summary>
public sealed class StartTip : HudPart
{
    /// <summary>Players of higher levels know the controls.</summary>
    const int MaxLevel = 5;

    const float Width = 440;

    readonly Label text = new("", 17, Weight.Medium, align: .5f) { Wraps = true };
    Element box = null!;
    bool isOver;

    protected override Element Layout() => new Element().Fill().With(
        box = new Pane(Theme.HudPanel, edge: 12) { Size = new(Width, 0) }.At(.5f, 1).With(text).Hidden());

    /// <summary>It is below the countdown. In portrait windows, the minimap is there.</summary>
    internal override void Arrange(bool isTouch, bool isPortrait)
    {
        if (isPortrait) box.At(.5f, 1, 0, -PromptOffset(isTouch, isPortrait)); else box.At(.5f, 0, 0, MessageFeed.Bottom + Gap);
    }

    protected override void Begin()
    {
        text.Set(LoadingScreen.Instance?.Tip ?? "");
        isOver = text.Text.Length == 0 || DataManager.Instance!.GameData.Level > MaxLevel;
        Match.RoundEnded += _ => isOver = true;
    }

    protected override void OnFrame() => box.Active = !isOver && Match.SecondsToWeapons > 0;
}
