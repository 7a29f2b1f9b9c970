using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Interface;
using Game.Player;

namespace Game.Menu.Fighter;

/// <summary>A perk of a character: icon, amount and description.</summary>
sealed class PerkRow : Stack
{
    const float IconSize = 34;

    public PerkRow(CharacterPerk perk) : this(Perk.Of(perk.Type).Icon, () => AmountOf(perk), perk.Description, LimitOf(perk)) { }

    /// <param name="amount">Text of the amount in the current language. It may be empty.</param>
    /// <param name="value">Number within the description, if it has one.</param>
    public PerkRow(string icon, Func<string> amount, string description, int value = 0) : base(across: true, gap: 12)
    {
        Align = .5f;
        this.With(new Box(new(Colour.Hex(0xffffff, .09f), 0, IconSize / 2)).Sized(IconSize, IconSize).With(new Picture(icon).Fill(8)));
        if (amount() != "")
            Add(new Label("", Theme.Normal, Weight.Bold, Theme.Gold).Bind(Texts.LanguageSetting, (label, _) => label.Set(amount())));
        Add(new Label("", 15, Weight.Medium, Theme.MutedText) { Wraps = true, Grow = 1 }
            .Bind(Texts.LanguageSetting, (label, _) => label.Set(Texts.Of(description, new(value)))));
    }

    static string AmountOf(CharacterPerk perk) => Perk.Of(perk.Type) switch
    {
        { IsTemporary: true } or { Item: >= 0 } => "",            // the description already says it all
        _ => Texts.Percent(perk.Value),
    };

    /// <summary>Number of items that the player can use per round with this perk.</summary>
    static int LimitOf(CharacterPerk perk) =>
        Supplies.Current.Of(Perk.Of(perk.Type).Item) is { } supply ? supply.Kind.BaseLimit() + (int)perk.Value : 0;
}
