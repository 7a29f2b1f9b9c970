using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Economy.Missions;
using Game.Interface;
using Game.Menu.Gifts;

namespace Game.Menu;

/// <summary>Starts a match against bots, and shows its possible reward.</summary>
sealed class BotsColumn : BattleColumn
{
    readonly Label mission = new("", 15, Weight.Bold), booster = new("", 15, Weight.Bold);

    readonly Stack reward = new(across: true, gap: 12) { Align = .5f, Size = new(0, 24) };

    public BotsColumn() : base("computer", "Against bots")
    {
        Start = Ui.Primary("START", static () => MainMenuManager.Instance!.StartBattle(), height: 60).Large().Growing();
        if (!MenuUi.IsUpright) Foot.Across(1, -17, 60, 17, 17);
        Foot.Add(Start);
        Body.Add(new Stack(gap: MenuUi.IsUpright ? 4 : 12).Across(0, 0, 0).With(
            Line("Mission", mission),
            reward,
            Line("XP booster", new Picture("xp").Sized(20, 20), booster)));
    }

    public CaptionButton Start { get; }

    static Stack Line(string about, params ReadOnlySpan<Element> what) =>
        new Stack(across: true, gap: 12) { Align = .5f, Size = new(0, 24) }.With(Ui.Text(about, 15, Theme.Soft).Growing()).With(what);

    public void Refresh()
    {
        foreach (var old in reward.Children) old.Destroy();
        reward.Add(Ui.Text(MatchPreferences.Mode.HasTeams ? "Win reward, up to" : "Win reward", 15, Theme.Soft).Growing());
        foreach (var part in GiftView.PartsOf(RoundPay.Best(MatchPreferences.Mode) with { Xp = 0 }))
            reward.Add(MenuUi.Amount(part.Picture, part.Amount, 15));
        Say(Texts.Of("You and 7 bots, offline"));
        booster.Set($"+{Texts.Percent(RoundPay.BoosterPercent)}");
        if (MissionsManager.Instance?.CurrentMissionInPlay is not { } now) return;
        mission.Set(Texts.Of(MissionTable.Instance.GetMissionDataOf(now.MissionId).MissionName));
    }
}
