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
        foreach (var (name, count, reward, factor) in rows)
        {
            var row = Add(new Stack(across: true, gap: 14) { Align = .5f }).With(Ui.Text(name, 15, Theme.MutedText));
            if (count > 1) row.Add(new Label($"×{count}", 15, Weight.Bold, Theme.FaintText));
            row.Add(Ui.Space());
            AddTo(row, reward);
            if (factor != 1) row.Add(new Label($"{(factor > 1 ? "+" : "")}{Texts.Percent((factor - 1) * 100)}", 15, Weight.Bold));
        }
    }

    internal static void AddTo(Element row, Reward reward)
    {
        foreach (var (icon, amount) in (ReadOnlySpan<(string, int)>)[("cash", reward.Cash), ("gold", reward.Gold),
            ("diamond", reward.Diamond), ("xp", reward.Xp)])
            if (amount > 0) row.Add(MenuUi.Amount(icon, Texts.Number(amount), 14));
    }
}
