using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Interface;
using Game.Player;

namespace Game.Menu.Fighter;

/// <summary>A perk of a character: icon, amount and description.</summary>
sealed class PerkRow : Stack
{
    const float IconSize = 34;

    public PerkRow(CharacterPerk perk) : this(Perk.Of(perk.Type).Icon, () => AmountOf(perk),
        perk.Value == 1 && Texts.Knows(perk.Description + "/1") ? perk.Description + "/1" : perk.Description) { }

    /// <param name="amount">Text of the amount in the current language. It may be empty.</param>
    public PerkRow(string icon, Func<string> amount, string description) : base(across: true, gap: 12)
    {
        Align = .5f;
        this.With(new Box(new(Colour.Hex(0xffffff, .09f), 0, IconSize / 2)).Sized(IconSize, IconSize).With(new Picture(icon).Fill(8)));
        if (amount() != "")
            Add(new Label("", Theme.Normal, Weight.Bold, Theme.Gold).Bind(Texts.LanguageSetting, (label, _) => label.Set(amount())));
        Add(new TranslatedLabel(description, 15, Weight.Medium, Theme.MutedText, 0) { Wraps = true, Grow = 1 });
    }

    static string AmountOf(CharacterPerk perk) => Perk.Of(perk.Type) switch
    {
        { IsTemporary: true } => "",                              // the description already says it all
        { Item: >= 0 } => $"+{perk.Value:0.##}",
        _ => Texts.Percent(perk.Value),
    };
}
