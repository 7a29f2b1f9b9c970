using System.Numerics;
using Engine;
using Engine.Drawing;
using Engine.Interface;
using Game.Core;

namespace Game.Interface;

/// <summary>Factory methods for controls in the style of the game.</summary>
public static class Ui
{
    /// <summary>A label. The text is translated if the tables contain it, and shown unchanged otherwise.</summary>
    public static Label Text(string text, float size = Theme.Normal, uint? colour = null, Weight weight = Weight.Medium, float align = 0) =>
        text == "" ? new(text, size, weight, colour ?? Theme.Text, align)
            : new TranslatedLabel(text, size, weight, colour ?? Theme.Text, align);

    public static Label Heading(string text, float size = Theme.Title) => Text(text, size, weight: Weight.Black);

    /// <summary>A label that wraps at its width.</summary>
    public static Label Paragraph(string text, float size = Theme.Small, uint? colour = null, float align = 0) =>
        new TranslatedLabel(text, size, Weight.Regular, colour ?? Theme.MutedText, align) { Wraps = true };

    /// <summary>A label that is readable over bright and dark parts of the scene.</summary>
    public static Label OverlayText(string text, float size = Theme.Normal, uint? colour = null, Weight weight = Weight.Bold,
        float align = .5f)
    {
        var label = Text(text, size, colour, weight, align);
        label.Shadowed = true;
        return label;
    }

    public static Stack Row(params ReadOnlySpan<Element> children) => new Stack(across: true, gap: 10) { Align = .5f }.With(children);

    /// <summary>A spacer. Without a size, it takes the remaining space.</summary>
    public static Element Space(float size = 0) => new Element().Sized(size, size).Growing(size > 0 ? 0 : 1);

    public static CaptionButton Button(string caption, Action? clicked, ControlStyle? style = null, float width = 0, float height = 48,
        string icon = "") =>
        new(caption, style ?? Theme.Plain, clicked, icon) { Size = new(width, height) };

    public static CaptionButton Primary(string caption, Action? clicked, float width = 0, float height = 54) =>
        Button(caption, clicked, Theme.Primary, width, height);

    public static Button Icon(string sprite, Action? clicked, float size = 46, ControlStyle? style = null) =>
        Icon(new Picture(sprite), clicked, size, style).Named(sprite);

    public static Button Icon(Picture picture, Action? clicked, float size = 46, ControlStyle? style = null) =>
        new Button(style ?? Theme.Round, clicked) { Size = new(size) }.With(picture.Fill(size * .24f));

    /// <summary>Close button of a window. It never gets the focus automatically, because Escape and B close windows too.</summary>
    public static Button Close(Action close) => Icon("close", close, 42, Theme.Tab).Consequential();

    public static Toggle Toggle() =>
        new(new(Theme.Recess, 0, 17, Theme.Border, 1.2f), new(Theme.Teal, Colour.Hex(0x23817f), 17),
            new(Colour.White, Colour.Hex(0xd5deea), 13)) { Size = new(66, 34) };

    public static Slider Slider(float min, float max, float step = 0) =>
        new(min, max, new(Colour.Hex(0xffffff, .16f), 0, 3), new(Theme.Blue, 0, 3),
            new(Colour.White, 0, 9, Theme.Blue, 3)) { Step = step, Size = new(260, 34) };

    public static TextInput Input(int max = 20) =>
        new(new(Theme.Recess, 0, 9, Colour.Hex(0xffffff, .3f), 1.2f), Theme.Normal, max) { Size = new(260, 44) };

    /// <summary>A drop-down for a value, with a text for each option.</summary>
    public static DropDown DropDown<T>(float width, Value<T> value, IReadOnlyDictionary<T, string> options) where T : notnull =>
        new DropDown(width, [.. options.Values]).Bind(value, [.. options.Keys]);

    /// <summary>A settings row with a switch.</summary>
    public static Element Setting(string name, Value<bool> value) => Setting(name, Toggle().Bind(value));

    /// <summary>A settings row with a slider from 0 to 10. With more than ten steps, it shows a decimal.</summary>
    public static Element Setting(string name, Value<float> value, int steps = 10)
    {
        var number = Text("", colour: Theme.MutedText, weight: Weight.Bold, align: 1).Sized(52, 0);
        number.Bind(value, (_, _) => Show()).Bind(Texts.LanguageSetting, (_, _) => Show()); // languages separate decimals differently
        return Setting(name, Row(number, Slider(value.Min, value.Max, (value.Max - value.Min) / steps).Bind(value)));

        void Show()
        {
            float shown = 10 * (value - value.Min) / (value.Max - value.Min);
            if (steps > 10) number.Set($"{shown:0.0}"); else number.Set($"{shown:0}/10");
        }
    }

    /// <summary>A settings row: name on the left, control on the right.</summary>
    public static Element Setting(string name, Element control, string hint = "") =>
        Setting(name, control, hint == "" ? null : Text(hint, Theme.Tiny + 1, Theme.FaintText));

    /// <summary>A settings row with a second line below the name.</summary>
    public static Element Setting(string name, Element control, Label? secondLine)
    {
        var texts = new Stack(gap: 1) { Grow = 1 }.With(Text(name));
        if (secondLine.Exists()) texts.Add(secondLine);
        return new Box(Theme.Row) { Size = new(0, 56), MainControl = control }
            .With(new Stack(across: true, gap: 14) { Align = .5f }.Fill(12, 0, 12, 0).With(texts, control));
    }

    /// <summary>A centred window with a title. Its height fits the content.</summary>
    public static Element Window(string title, float width, params ReadOnlySpan<Element> children) => Window(title, width, null, children);

    /// <summary>A centred window with a title and a close button.</summary>
    public static Element Window(string title, float width, Action? back, params ReadOnlySpan<Element> children)
    {
        if (MenuUi.IsPortrait) width = Math.Min(width, MenuUi.PortraitSize.X - 48);
        var pane = new Pane(Theme.Window, gap: 12, edge: 26) { ReceivesPointer = true }.At(.5f, .5f, width: width);
        if (back is not null)
            pane.Add(new Stack(across: true) { Align = .5f }.With(Heading(title).Growing(), Close(back)));
        else if (title != "") pane.Add(Heading(title));
        return new Element().Fill().With(new Box(Theme.Backdrop) { ReceivesPointer = true }.Fill(), pane.With(children));
    }
}

/// <summary>A stack with its own background.</summary>
public class Pane(BoxStyle style, bool across = false, float gap = 8, float edge = 0) : Stack(across, gap, edge)
{
    protected override void Draw(DrawList list) => list.Box(Area, style);
}

/// <summary>A button with a caption and an optional icon.</summary>
public sealed class CaptionButton : Button
{
    readonly Picture? picture;

    public CaptionButton(string caption, ControlStyle style, Action? clicked, string icon = "") : base(style, clicked)
    {
        IsConsequential = style == Theme.Dangerous;
        Caption = Ui.Text(caption, Theme.Normal + 1, style.TextColour, Weight.Bold, .5f);
        if (icon != "") Add(picture = new Picture(icon, style.TextColour).At(0, .5f, 14, 0, 24, 24));
        Add(Caption.Fill());
        if (picture.Exists()) Caption.Offset = new(12, 0);
    }

    public Label Caption { get; }

    /// <summary>Enlarges the button, for the main action of a screen.</summary>
    public CaptionButton Large()
    {
        Caption.FontSize = 27;
        Caption.Weight = Weight.Black;
        return this;
    }

    protected override bool DependsOnChildren => true;
    protected override Vector2 Measure() => Vector2.Max(Size, new(Caption.DesiredSize.X + (picture.Exists() ? 62 : 36), Size.Y));

    protected override void Draw(DrawList list)
    {
        Caption.TextColour = EnabledInHierarchy ? Style.TextColour : Style.DisabledTextColour;
        base.Draw(list);
    }
}

/// <summary>Animations shared by many screens.</summary>
public static class Motion
{
    /// <summary>Scales the element up from zero after a delay in seconds.</summary>
    public static void PopIn(this Element element, float after, float seconds = .3f)
    {
        element.LocalScale = new(.01f);
        World.Current.Tweens.Start(seconds, share => element.LocalScale = new(Math.Max(.01f, share)), element)
            .With(Ease.OutBack).Delay(after);
    }

    public static Tween Fade(this Element element, float from, float to, float seconds)
    {
        element.Alpha = from;
        return World.Current.Tweens.Value(from, to, seconds, a => element.Alpha = a, element);
    }
}
