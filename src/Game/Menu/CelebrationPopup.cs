using Engine;
using Engine.Interface;
using Game.Campaign.Missions;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Interface;

namespace Game.Menu;

/// <summary>Back in the menu: first the levels that were reached, then the mission that was completed, each with what it brings.</summary>
public sealed class CelebrationPopup : Panel
{
    const float Pop = .3f, Apart = .32f;

    readonly Label title = Ui.Heading("", 40), cash = Amount(), gold = Amount(), diamonds = Amount();
    readonly Picture badge = new();
    readonly Picture[] stars = [new("star"), new("star"), new("star")];
    Element starRow = null!, badgePlace = null!;

    static Label Amount() => Ui.Text("", Theme.Large, weight: Weight.Bold);

    protected override Element Layout() => Ui.Window("", 560, 0,
        new Stack(gap: 22) { Align = .5f }.With(
            title,
            badgePlace = new Element().Sized(130, 130).With(badge.Fill()),
            starRow = new Stack(across: true, gap: 14).With(stars[0].Sized(84, 84), stars[1].Sized(84, 84), stars[2].Sized(84, 84)),
            Ui.Row(Ui.Badge("cash", cash, 150), Ui.Badge("gold", gold, 150), Ui.Badge("diamond", diamonds, 150)),
            Ui.Primary("COLLECT", ShowNext, 260)));

    static bool IsLevelDue => Career.Unpaid is var (from, to) && from < to;

    public static void OpenWhatIsDue()
    {
        if (IsLevelDue || MissionsManager.Instance is { AwaitsCelebration: true, CurrentMissionInPlay.IsCompleted: true })
            MainMenuManager.Instance!.Open(new CelebrationPopup());
    }

    protected override void OnEnabled() => ShowNext();

    /// <summary>Pays for and shows what is due next, or closes.</summary>
    void ShowNext()
    {
        if (IsLevelDue) ShowLevel(Career.Unpaid.To);
        else if (MissionsManager.Instance is { AwaitsCelebration: true, CurrentMissionInPlay: { IsCompleted: true } mission } missions)
        ShowMission(missions, mission);
        else
        {
            Close();
            return;
        }
        DataManager.Instance!.SaveGameData(false);
    }

    void ShowLevel(int level)
    {
        Fill($"{Texts.Of("LEVEL")} {level}", Career.PayLevels().Reward, isLevel: true);
        badge.Sprite = LevelDataHolder.Instance.GetLevelSprite(level);
        World.Current.Sound.Play("Level Up");
        PopIn(badge, 0);
    }

    void ShowMission(MissionsManager missions, MissionInPlay mission)
    {
        Fill($"{Texts.Of("MISSION")} {mission.MissionId} {Texts.Of("COMPLETE")}", missions.Claim().Reward, isLevel: false);
        World.Current.Sound.Play("Gold & Cash");
        for (int i = 0; i < stars.Length; i++)
        {
            stars[i].Tint = i < mission.RewardStar ? Theme.Gold : Theme.Line;
            if (i < mission.RewardStar) PopIn(stars[i], i * Apart);
        }
    }

    void Fill(string text, Reward reward, bool isLevel)
    {
        title.Set(text);
        (badgePlace.Active, starRow.Active) = (isLevel, !isLevel);
        cash.Set($"+{reward.Cash}");
        gold.Set($"+{reward.Gold}");
        diamonds.Set($"+{reward.Diamond}");
    }

    static void PopIn(Element element, float after)
    {
        element.LocalScale = new(.01f);
        World.Current.Tweens.Start(after + Pop,
            share => element.LocalScale = new(Math.Clamp((share * (after + Pop) - after) / Pop, .01f, 1)), element);
    }

    public override bool GoBack()
    {
        ShowNext();
        return true;
    }
}
