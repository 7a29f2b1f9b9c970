using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Interface;

namespace Game.Menu.Career;

/// <summary>The player's statistics, best weapon, missions and gun collection.</summary>
sealed class StatisticsPane : Pane
{
    const float TwoRows = 148;

    readonly Label[] totals = [.. Enumerable.Range(0, 4).Select(static _ => new Label("", 28, Weight.Black, align: .5f))];
    readonly Label bestWeapon = new("", 26, Weight.Black), bestWeaponKills = new("", 15, Weight.Medium, Theme.MutedText),
        missionsDone = new("", 15, Weight.Bold, Theme.MutedText), gunsOwned = new("", 15, Weight.Bold, Theme.MutedText);
    readonly Picture bestWeaponPicture = new();
    readonly ScrollList list = new() { Size = new(0, TwoRows) };
    readonly Grid missions = new(10, new(42, 42), 8), guns = new(5, new(92, 70), 8);

    public StatisticsPane() : base(Theme.Section, gap: 12, edge: 17)
    {
        var tiles = new Stack(across: true, gap: 12);
        foreach (var (i, caption) in ((string[])["Rounds", "Wins", "Kills", "Deaths"]).Index())
            tiles.Add(new Box(Theme.Row) { Size = new(0, 86), Grow = 1 }
                .With(totals[i].Across(0, 14, 36), Ui.Text(caption, Theme.Small, Theme.MutedText, align: .5f).Across(1, -11, 20)));
        this.With(tiles, new Box(Theme.Row) { Size = new(0, 104) }.With(
                new Stack(gap: 2).At(0, .5f, 18).With(MenuUi.Caption("MOST KILLS WITH", Theme.Gold), bestWeapon, bestWeaponKills),
                bestWeaponPicture.At(1, .5f, -22, 0, 220, 84)),
            Headline("MISSIONS", missionsDone), missions, Headline("YOUR GUNS", gunsOwned), list);
        list.Content.Add(guns);
    }

    static Stack Headline(string caption, Label count) =>
        new Stack(across: true) { Align = .5f }.With(MenuUi.Caption(caption).Growing(), count);

    public void Refresh()
    {
        var record = DataManager.Instance!.GameData;
        foreach (var (i, sum) in ((int[])[record.GamesPlayed, record.Victories, record.Kills, record.Deaths]).Index())
            totals[i].Set($"{sum:#,0}");
        ShowBestWeapon();
        ShowMissions(record.CompletedMissions.Count);
        ShowGuns();
    }

    void ShowBestWeapon()
    {
        var (name, picture, count) = BestWeapon.Now;
        bestWeapon.Set(name == "" ? Texts.Of("None yet") : name);
        bestWeaponKills.Set(name == "" ? Texts.Of("Get your first kill to see it here") : Texts.Of("{[VALUE]} kills", new(count)));
        bestWeaponPicture.Sprite = picture;
    }

    void ShowMissions(int completed)
    {
        var table = MissionTable.Instance;
        missionsDone.Set(Texts.Of("{[VALUE]} of {[ROUND]}", new(completed, Round: table.Count)));
        foreach (var old in missions.Children) old.Destroy();
        for (int id = 1; id <= table.Count; id++)
        {
            int stars = DataManager.Instance!.GameData.CompletedMissions[id];
            bool isNext = id == completed + 1;
            missions.Add(stars > 0 ? new Box(new(Colour.Hex(0xffc14a, .26f), 0, 8, Colour.Hex(0xffc14a, .6f), 1))
                .With(new Stack(across: true, gap: 1).At(.5f, .5f).With([.. Enumerable.Range(0, 3)
                    .Select(i => new Picture("star", i < stars ? Theme.Gold : Theme.Border).Sized(11, 11))]))
                : new Box(isNext ? Theme.Row with { Border = Theme.Text, BorderWidth = 1.6f } : Theme.Row)
                .With(new Label($"{id}", 15, Weight.Bold, isNext ? Theme.Text : Theme.FaintText, .5f).Fill()));
        }
    }

    void ShowGuns()
    {
        int[] owned = [.. DataManager.Instance!.GameData.OwnedGuns.Values
            .Where(static gun => !GunShop.IsRented(gun) && GunShop.IsCollected(gun))];
        int all = WeaponTable.Instance.All.Count(static gun => GunShop.IsCollected(gun.WeaponId));
        gunsOwned.Set(Texts.Of("{[VALUE]} of {[ROUND]}", new(owned.Length, Round: all)));
        foreach (var old in guns.Children) old.Destroy();
        foreach (int gun in owned.Reverse())                      // newest first
            guns.Add(new Button(Theme.Tab, () => MainMenuManager.Instance!.GoToGun(gun)).With(new Picture($"GunImage/{gun}").Fill(8)));
    }
}
