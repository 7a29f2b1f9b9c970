using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Economy.Missions;
using Game.Interface;
using Game.Menu.Gifts;

namespace Game.Menu.Play;

/// <summary>Starts a match against bots, and shows its possible reward.</summary>
sealed class BotsColumn : PlayColumn
{
    readonly Label mission = new("", 15, Weight.Bold), booster = new("", 15, Weight.Bold);

    readonly Stack reward = new(across: true, gap: 12) { Align = .5f, Size = new(0, 24) };

    public BotsColumn() : base("computer", "Against bots")
    {
        StartButton = Ui.Primary("START", static () => MainMenuManager.Instance!.StartBattle(), height: 60).Large().Growing();
        if (!MenuUi.IsPortrait) Footer.Across(1, -17, 60, 17, 17);
        Footer.Add(StartButton);
        Body.Add(new Stack(gap: MenuUi.IsPortrait ? 4 : 12).Across(0, 0, 0).With(
            Line("Mission", mission), reward, Line("XP booster", new Picture("xp").Sized(20, 20), booster)));
    }

    public CaptionButton StartButton { get; }

    static Stack Line(string caption, params ReadOnlySpan<Element> values) =>
        new Stack(across: true, gap: 12) { Align = .5f, Size = new(0, 24) }.With(Ui.Text(caption, 15, Theme.MutedText).Growing())
            .With(values);

    public void Refresh()
    {
        foreach (var old in reward.Children) old.Destroy();
        reward.Add(Ui.Text(MatchPreferences.Mode.HasTeams ? "Win reward, up to" : "Win reward", 15, Theme.MutedText).Growing());
        foreach (var item in GiftView.ItemsOf(RoundPay.Best(MatchPreferences.Mode) with { Xp = 0 }))
            reward.Add(MenuUi.Amount(item.Picture, item.Amount, 15));
        SetStatus(Texts.Of("You and 7 bots, offline"));
        booster.Set($"+{Texts.Percent(RoundPay.BoosterPercent)}");
        if (MissionsManager.Instance?.CurrentMissionInPlay is { } current) mission.Set(Describe(current));
    }

    /// <summary>The name of the mission, or what keeps the player from continuing it in this match.</summary>
    static string Describe(MissionInPlay current)
    {
        var missions = MissionsManager.Instance!;
        if (current.IsCompleted) return Texts.Of("Campaign complete");
        if (missions.FindOpenTask(CountsNow) is not null) return Texts.Of(MissionTable.Instance.Get(current.MissionId).MissionName);
        if (missions.FindOpenTask(static task => task.Rule.Counts is null) is { } purchase) return purchase.Text;
        return GunShop.MissingGun is { } gun ? Texts.Of("Needs {[GUNNAME]}", new(GunId: gun)) : Texts.Of("Not in Survival");
    }

    static bool CountsNow(MissionTask task) => task.Rule.Counts is not null
        && (MatchPreferences.Mode.Respawns || !task.Rule.HasRoundLimit)
        && (!task.NeedsEquippedGun || GunShop.IsEquipped(task.RequiredGunId));
}
