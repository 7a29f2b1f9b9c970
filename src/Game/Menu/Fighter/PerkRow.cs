using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Interface;

namespace Game.Menu.Fighter;

/// <summary>A perk of a character: icon, amount and description.</summary>
sealed class PerkRow : Stack
{
    const float IconSize = 34;

    public PerkRow(CharacterPerk perk) : this(IconOf(perk.Type), AmountOf(perk), perk.Description) { }

    public PerkRow(string icon, string amount, string description) : base(across: true, gap: 12)
    {
        Align = .5f;
        this.With(new Box(new(Colour.Hex(0xffffff, .09f), 0, IconSize / 2)).Sized(IconSize, IconSize).With(new Picture(icon).Fill(8)));
        if (amount != "") Add(new Label(amount, Theme.Normal, Weight.Bold, Theme.Gold));
        Add(new TranslatedLabel(description, 15, Weight.Medium, Theme.MutedText, 0) { Wraps = true, Grow = 1 });
    }

    static string AmountOf(CharacterPerk perk) => perk.Type switch
    {
        PerkType.HeadDamMinusAfterKill or PerkType.DamageMinusAfterKill => "", // the description already says it all
        var more when Supplies.Current.Of(more) is not null => $"+{perk.UiValue:0.##}",
        _ => Texts.Percent(perk.UiValue),
    };

    static string IconOf(PerkType perk) => perk switch
    {
        PerkType.PpDamMinus => "drop",
        PerkType.HeadDamMinus or PerkType.HeadDamMinusAfterKill => "headshot",
        PerkType.SpeedPlus => "run",
        PerkType.HealthPlus or PerkType.HealthAddPerKill => "health",
        _ => Supplies.Current.Of(perk)?.Kind.Icon ?? "armour",
    };
}
