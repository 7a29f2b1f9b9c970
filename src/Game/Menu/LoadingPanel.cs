using System.Numerics;
using Engine;
using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Interface;
using Game.Modes;

namespace Game.Menu;

/// <summary>The loading screen: the arena and game mode that are loading, and a different tip each time.</summary>
public sealed class LoadingPanel : Panel
{
    const int PermanentTips = 14;

    /// <summary>Tips about the controls, for the device in use, shown in turn on the way into a match.</summary>
    static readonly string[] shortTips = ["LTT0", "LTT5", "LTT2", "LTT3", "LTT4", "LTT5"];

    readonly Label title = new("", 64, Weight.Black) { Shadowed = true },
        mode = Ui.OverlayText("", Theme.Title, Theme.Gold, Weight.Bold, 0),
        text = new("", Theme.Large, colour: Theme.MutedText) { Shadowed = true, Wraps = true },
        version = Ui.OverlayText("", Theme.Small, Theme.MutedText);
    readonly Picture background = new() { Covers = true };
    readonly ProgressRing spinner = new(Theme.Gold, 5) { Progress = .28f };
    readonly Button cancel;
    Action? cancelled;

    /// <summary>The last tip.</summary>
    public string Tip { get; private set; } = "";

    public LoadingPanel() => cancel = Ui.Button("Cancel", () => GoBack(), height: 46, width: 160);

    protected override Element Layout() => new Box(new(Theme.Night, Colour.Hex(0x13294a))) { ReceivesPointer = true }.Fill().With(
        background.Fill(), new Box(new(Colour.Hex(0x050d1e, .004f), Colour.Hex(0x050d1e, .94f))) { AnchorMin = new(0, .45f) },
        new Stack(gap: 2).Across(1, -28, 0, 32, 220).With(mode, title, text),
        spinner, cancel.At(1, 1, -28, -92), version.At(1, 0, -20, 14));

    /// <summary>Opens the screen. With <paramref name="cancelled"/>, matchmaking is still running and can be cancelled.</summary>
    public void Open(string arena, Action? cancelled)
    {
        this.cancelled = cancelled;
        cancel.Active = cancelled is not null;
        background.Sprite = arena == "" ? "" : "MapImage/" + arena;
        title.Set(arena == "" ? "ZANTORIX" : Texts.Of(ArenaPlan.TitleOf(arena)));
        if (arena == "") spinner.At(.5f, .5f, 0, 0, 56, 56); else spinner.At(1, 1, -32, -32, 40, 40);
        mode.Set(cancelled is not null ? Texts.Of("Finding a match...") : arena == "" ? "" : ModeOf(MatchSettings.Current));
        Tip = arena != "" ? WithKeys(Texts.Of(NextShortTip())) : Texts.Of(NextTip());
        text.Set(Tip);
        version.Set($"{Texts.Of("Version")} {GameValues.Version}");
        Show();
        World.Sound.PlayMusic("Loading Music");
    }

    /// <summary>A search for a match can end without loading a scene, which would restart the menu's music.</summary>
    protected override void OnDisabled() { if (World.ActiveScene == MenuScene.Name) World.Sound.PlayMusic("Menu Music"); }

    /// <summary>The mode, and whether auto-fire is forbidden. Players who join a running match don't see the room page.</summary>
    static string ModeOf(MatchSettings match) =>
        Texts.Of(match.Mode.Name) + (match.AutoFire ? "" : $", {Texts.Of("no auto-fire")}");

    static string NextShortTip()
    {
        int tip = Math.Clamp(World.Storage.Preferences.Int("TempLoadingTip"), 0, shortTips.Length - 1);
        World.Storage.Preferences.Set("TempLoadingTip", (tip + 1) % shortTips.Length);
        return shortTips[tip] + (World.Input.UsesGamepad ? "/pad" : World.Input.UsesTouch ? "/touch" : "");
    }

    /// <summary>
    /// Inserts the player's keys or gamepad buttons for placeholders such as {[Jump]}. If the player has left an action without a key, this
    /// returns another tip.
    /// </summary>
    static string WithKeys(string tip)
    {
        foreach (var binding in World.Input.Bindings.Buttons)
        {
            string placeholder = $"{{[{binding.Name}]}}", key = Keycap.For(binding.Name, World.Input.UsesGamepad);
            if (key == "" && tip.Contains(placeholder, StringComparison.Ordinal)) return Texts.Of(NextTip());
            tip = tip.Replace(placeholder, key, StringComparison.Ordinal);
        }
        return tip;
    }

    /// <summary>The next tip. The first one is a greeting and appears only once.</summary>
    static string NextTip()
    {
        int tip = Math.Clamp(World.Storage.Preferences.Int("PermanentLoadingTip"), 0, PermanentTips - 1);
        World.Storage.Preferences.Set("PermanentLoadingTip", tip + 1 < PermanentTips ? tip + 1 : 1);
        return $"LPT{tip}";
    }

    protected override void OnFrame() =>
        spinner.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, (float)(World.RealTime * 5 % MathF.Tau));

    public override bool GoBack()
    {
        cancelled?.Invoke();
        return true;
    }
}
