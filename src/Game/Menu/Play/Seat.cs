using System.Numerics;
using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Interface;
using Network;

namespace Game.Menu.Play;

/// <summary>One of the eight places in a room, in its own colour, with the player who has taken it.</summary>
sealed class Seat : Box
{
    public const float Width = 191, Height = 226;
    const float LightHeight = 5;

    static readonly BoxStyle taken = new(Colour.Hex(0x1c3f78), Colour.Hex(0x0d1f3d), 10, Colour.Hex(0xffffff, .14f), 1),
        own = taken with { Border = Colour.Hex(0x9cc6ff), BorderWidth = 2 }, free = Theme.Section;

    readonly int number;
    string shownState = "";

    public Seat(int number) : base(free)
    {
        (this.number, Size) = (number, new(Width, Height));
        Refresh(null, "");
    }

    /// <param name="status">Additional status, such as "Host".</param>
    /// <param name="colour">Colour of the armour, or null for the outfit's own.</param>
    public void Refresh(MemberState? member, string status, bool isMe = false, Vector3? colour = null)
    {
        string state = member is null ? "free" : $"{member.Id} {member[MemberKeys.Name]} {member[MemberKeys.Look]} {colour} {status}";
        if (state == shownState) return;
        shownState = state;
        foreach (var old in Children) old.Destroy();
        Style = member is null ? free : isMe ? own : taken;
        uint light = SeatColours.Of(number);
        if (member is null)
        {
            Add(Ui.Text("Open slot", 15, Theme.FaintText, Weight.Bold, .5f).Fill());
            Add(new Box(new(Colour.Shade(light, .4f), 0, 2)).Across(1, -8, 3, 8, 8));
            return;
        }
        if (Outfit.Read(member[MemberKeys.Look]) is { } outfit)
            Add(new Element { Clips = true, MaskRadius = 9 }.Fill(2)).Add(new Portrait(outfit, new(Width, Height), 3.3f, 2.15f)
            {
                ColourOverride = colour,
            }.Fill());
        string name = Texts.PlainName(member[MemberKeys.Name]);
        this.With(new Box(new(Colour.Hex(0x081220, .01f), Colour.Hex(0x081220, .9f), 9)) { AnchorMin = new(0, .55f) }.Fill(2),
            new Stack(across: true, gap: 10) { Align = .5f }.At(0, 1, 12, -16, Width - 20).With(
                new Box(new(light, 0, 13)).Sized(26, 26).With(new Label($"{number + 1}", 14, Weight.Black, Theme.Night, .5f).Fill()),
                new Stack(gap: 0).With(new Label(name, Theme.Normal, Weight.Bold, Theme.Text) { Shrinks = true },
                    Ui.Text(status, 13, Theme.MutedText)).Growing()),
            new Box(new(light, 0, 2)).Across(1, 0, LightHeight, 1, 1));
    }
}
