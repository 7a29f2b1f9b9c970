using System.Numerics;
using Engine;
using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Interface;

namespace Game.Menu;

/// <summary>What one looks at while an arena is built: where one is going, and a tip, another one each time.</summary>
public sealed class LoadingPanel : Panel
{
    static readonly string[] tips =
    [
        "A shot at the head does half as much again.", "Crouching steadies your aim.", "Reload behind cover: you cannot switch guns meanwhile.",
        "After a quiet moment you recover by yourself.", "V changes between your eyes, your shoulder and the view from above.", "The last one alive may go to the gate.",
    ];

    readonly Label text = Ui.Over("", Theme.Large, Theme.Soft, Weight.Medium), version = Ui.Over("", Theme.Small, Theme.Faint);
    readonly Picture background = new("") { Stretched = true };
    readonly Dial spinner = new(Theme.Gold, 5) { Share = .28f };
    int nextTip;

    protected override Element Layout() => new Box(new(Theme.Night, Colour.Hex(0x13294a))).Fill().With(
        background.Fill(), new Box(new(Colour.Hex(0x081220, .1f), Colour.Hex(0x081220, .85f))).Fill(),
        Ui.Over("ZANTORIX", 76, weight: Weight.Black).At(.5f, .42f),
        text.At(.5f, 1, 0, -96), spinner.At(.5f, 1, 0, -34, 40, 40), version.At(1, 1, -20, -16));

    public void Open(string customText)
    {
        text.Set(customText != "" ? customText : "Tip: " + tips[nextTip++ % tips.Length]);
        version.Set(UpdateChecker.Version);
        Show();
        World.Sound.PlayMusic("Loading Music");
    }

    protected override void OnFrame() => spinner.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, (float)(World.RealTime * 5 % MathF.Tau));

    public override bool GoBack() => true;
}
