using Engine.Interface;
using Game.Core;
using Game.Economy;
using Game.Interface;
using Game.Menu.Gifts;

namespace Game.Menu.Play;

/// <summary>Sells explosives and medkits one by one, and shows the active XP bonus and the pro pack.</summary>
sealed class SuppliesPane : Pane
{
    readonly List<(Supply Supply, Label Count)> counts = [];
    readonly Label booster = BonusText(), proPack = BonusText();

    readonly Button claims = Ui.Button("Double rewards", static () => MainMenuManager.Instance!.Open(new ClaimsPopup()), height: 38);

    public SuppliesPane() : base(Theme.Section, gap: 12, edge: 16)
    {
        var row = new Stack(across: true, gap: 8);
        foreach (var supply in Supplies.Current.All)
        {
            var count = Ui.Text("", 17, weight: Weight.Bold);
            counts.Add((supply, count));
            row.Add(new Stack(gap: 8) { Grow = 1 }.With(
                new Stack(across: true, gap: 8) { Align = .5f }.With(new Picture(supply.Kind.Icon).Sized(24, 24), count),
                new Button(Theme.Plain, () => Buy(supply)) { Size = new(0, 38) }.Consequential()
                    .With(MenuUi.Amount("cash", $"{supply.Price}").At(.5f, .5f))));
        }
        this.With(Ui.Row(MenuUi.Caption("YOUR EQUIPMENT"), Ui.Space(2), Bonus("drop", proPack)), row,
            new Stack(across: true, gap: 8) { Align = .5f, Size = new(0, 38) }.With(Bonus("xp", booster), claims));
    }

    static Stack Bonus(string icon, Label text) =>
        new Stack(across: true, gap: 8) { Align = .5f, Grow = 1 }.With(new Picture(icon).Sized(17, 17), text);

    static Label BonusText() => new("", Theme.Small, colour: Theme.MutedText) { Grow = 1, Shrinks = true };

    void Buy(Supply supply) { if (supply.Buy()) Refresh(); }

    public void Refresh()
    {
        foreach (var (supply, count) in counts) count.Set($"x {supply.Owned}");
        claims.Active = Claims.Pending.Count > 0;
        var remaining = Boosts.DoubleExperienceLeft;
        string duration = remaining > TimeSpan.Zero ? GameClock.Text(remaining) : Texts.Of("Unlimited");
        booster.Set($"+{Texts.Percent(RoundPay.BoosterPercent)} XP, {duration}");
        string protection = Texts.Percent(GameBalance.ProPackGasDamagePercent - 100);
        proPack.Set($"{Texts.Of("Pro pack")}: {protection} {Texts.Of("damage from gas and fire")}, {Texts.Of("Unlimited")}");
    }
}
