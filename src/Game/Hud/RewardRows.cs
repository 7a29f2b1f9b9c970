using Engine.Interface;
using Game.Core;
using Game.Economy;
using Game.Interface;

namespace Game.Hud;

/// <summary>The reward of a round, itemized.</summary>
sealed class RewardRows() : Stack(gap: 5)
{
    public void Show(IReadOnlyList<RewardRow> rows)
    {
        foreach (var old in Children) old.Destroy();
        foreach (var (words, times, brings, factor) in rows)
        {
            var row = Add(new Stack(across: true, gap: 14) { Align = .5f }).With(Ui.Text(words, 15, Theme.Soft));
            if (times > 1) row.Add(new Label($"×{times}", 15, Weight.Bold, Theme.Faint));
            row.Add(Ui.Space());
            AddTo(row, brings);
            if (factor != 1) row.Add(new Label($"×{factor:0.#}", 15, Weight.Bold));
        }
    }

    internal static void AddTo(Element row, Reward reward)
    {
        foreach (var (icon, amount) in (ReadOnlySpan<(string, int)>)[("cash", reward.Cash), ("gold", reward.Gold),
            ("diamond", reward.Diamond),
            ("xp", reward.Xp)])
            if (amount > 0) row.Add(MenuUi.Amount(icon, Texts.Number(amount), 14));
    }
}
