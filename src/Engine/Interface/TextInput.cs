using System.Numerics;
using Engine.Drawing;
using Engine.Input;

namespace Engine.Interface;

/// <summary>A line that one types. Enter ends it, and so does going elsewhere. Setting the text in code raises no event.</summary>
public sealed class TextInput(Look look, float size = 18, int most = 20) : Element
{
    const float Edge = 14;
    string text = "";
    int caret;
    bool all;

    public string Text
    {
        get => text;
        set
        {
            text = value.Length > most ? value[..most] : value;
            caret = text.Length;
            all = false;
        }
    }

    /// <summary>Shown faintly while it is empty.</summary>
    public string Hint { get; init; } = "";
    public event Action<string>? Changed, Ended;

    public override bool TakesPointer => true;
    public override bool TakesFocus => true;
    bool Typing => World.Current.Interface.Focus == this;

    /// <summary>The next letter replaces all of it.</summary>
    public void SelectAll() => all = text.Length > 0;

    /// <summary>Takes the keys.</summary>
    public void Begin() => World.Current.Interface.SetFocus(this);

    protected internal override void OnReleased(Vector2 at, bool inside) { if (inside) Begin(); }
    protected internal override void OnChosen() { if (Typing) World.Current.Interface.SetFocus(null); else Begin(); }

    protected internal override void OnFocusLeft()
    {
        all = false;
        Ended?.Invoke(text);
    }

    protected internal override void OnTyped(char letter)
    {
        if (char.IsControl(letter)) return;
        if (all) Replace(0, text.Length, "");
        if (text.Length < most) Replace(caret, 0, letter.ToString());
    }

    protected internal override bool OnKey(Key key)
    {
        bool was = all;
        all = false;
        switch (key)
        {
            case Key.Backspace when was: case Key.Delete when was: Replace(0, text.Length, ""); return true;
            case Key.Backspace: if (caret > 0) Replace(caret - 1, 1, ""); return true;
            case Key.Delete: if (caret < text.Length) Replace(caret, 1, ""); return true;
            case Key.Left: caret = Math.Max(0, caret - 1); return true;
            case Key.Right: caret = Math.Min(text.Length, caret + 1); return true;
            case Key.Home: caret = 0; return true;
            case Key.End: caret = text.Length; return true;
            default: all = was; return key is Key.Space;
        }
    }

    void Replace(int from, int length, string by)
    {
        text = text.Remove(from, length).Insert(from, by);
        caret = from + by.Length;
        all = false;
        Changed?.Invoke(text);
    }

    protected override void Draw(DrawList list)
    {
        list.Box(Area, Typing ? look with { Border = Colour.White, BorderWidth = 2 } : look);
        var line = TextLines.Get(text, size, Weight.Medium);
        float y = Area.Y + Area.Height / 2 + size * .36f, before = caret == text.Length ? line.Width
            : TextLines.Get(text.AsSpan(0, caret), size, Weight.Medium).Width;
        float left = Area.X + Edge - Math.Max(0, before - (Area.Width - 2 * Edge));
        if (all) list.Box(new(left - 2, Area.Y + 8, line.Width + 4, Area.Height - 16), new(0x80f07b2f, Radius: 3));
        if (text == "" && !Typing) list.Text(TextLines.Get(Hint, size, Weight.Regular), new(left, y), size, 0x80ffffff);
        list.Text(line, new(left, y), size, Colour.White);
        if (Typing && World.Current.RealTime % 1 < .5) list.Box(new(left + before + 1, Area.Y + 9, 2, Area.Height - 18), new(Colour.White));
    }
}
