using Engine;
using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Interface;

namespace Game.Hud;

/// <summary>What a round has brought, counted up before one's eyes, and how far it is to the next level.</summary>
sealed class RewardStrip : Pane
{
    const float Counting = 1.6f;

    readonly Label xp = Amount(), cash = Amount(), gold = Amount(), diamonds = Amount(),
        levelUp = Ui.Text("LEVEL UP", Theme.Large, Theme.Gold, Weight.Black);
    readonly Picture badge = new();
    readonly Bar bar = new(Theme.Progress, Theme.BarGround);

    public RewardStrip() : base(Theme.Glass, across: true, gap: 22, edge: 12) => this.With(
        Ui.Badge("xp", xp), Ui.Badge("cash", cash), Ui.Badge("gold", gold), Ui.Badge("diamond", diamonds), Ui.Space(),
        levelUp, badge.Sized(44, 44), bar.Sized(240, 10));

    static Label Amount() => Ui.Text("", Theme.Large, weight: Weight.Bold);

    /// <summary>Shows what the last round has brought; nothing where nobody pays.</summary>
    public void Open()
    {
        Active = RoundRewards.Instance is not null;
        if (RoundRewards.Instance is not { } rewards) return;
        var record = DataManager.Instance!.Gamedata;
        badge.Sprite = LevelDataHolder.Instance.GetLevelSprite(record.Level);
        levelUp.Active = rewards.HasLevelRisen;
        float full = record.Experience / (float)Math.Max(1, LevelDataHolder.Instance.GetRequiredXP(record.Level));
        var earned = rewards.Earned;
        World.Current.Sound.Play(rewards.HasLevelRisen ? "Level Up" : "Gold & Cash");
        World.Current.Tweens.Start(Counting, share =>
        {
            var so = earned * share;
            xp.Set($"+{so.Xp}");
            cash.Set($"+{so.Cash}");
            gold.Set($"+{so.Gold}");
            diamonds.Set($"+{so.Diamond}");
            bar.Share = full * share;
        }, this).With(Ease.OutQuad);
    }
}
