using Engine;
using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Interface;
using Game.Menu.Account;
using Game.Menu.Friends;
using Game.Menu.Settings;
using Game.Services;

namespace Game.Menu.Career;

/// <summary>Rankings: the player worldwide, their country among others, and the player among friends.</summary>
sealed class RankingPane : Pane
{
    readonly Label world = Number(), change = new("", 15, Weight.Bold, align: .5f), country = Number(),
        countryName = new("", Theme.Small, Weight.Medium, Theme.MutedText, .5f);
    readonly TabRow tabs = new(15, 2, "Friends", "Countries");
    readonly ScrollList rows = new(gap: 4);
    readonly Dictionary<RankKind, RankList?> lists = [];
    readonly Label explanation = new("", Theme.Small, Weight.Medium, Theme.FaintText, .5f);
    int pendingRequests;

    public RankingPane() : base(Theme.Section, gap: 12, edge: 17)
    {
        tabs.Changed += i =>
        {
            tabs.Index = i;
            ShowRows();
        };
        tabs.Index = 0;
        this.With(new Stack(across: true, gap: 12).With(Tile("World rank", world, change),
            Tile("Country rank", country, countryName)),
            MenuUi.Separator(), tabs, rows.Growing(), explanation);
    }

    /// <summary>The player's ranks shown last, until the server responds.</summary>
    static int LastWorldRank { get => LastRank("globalRank"); set => SaveRank("globalRank", value); }
    static int LastCountryRank { get => LastRank("ownCountryRank"); set => SaveRank("ownCountryRank", value); }

    static int LastRank(string key) => DataManager.Instance!.LoadData<int>(key);
    static void SaveRank(string key, int rank) => DataManager.Instance!.SaveData(rank, key);

    static Label Number() => new("", 28, Weight.Black, align: .5f);

    static Element Tile(string caption, Label number, Label note) => new Box(Theme.Row) { Size = new(0, 104), Grow = 1 }.With(
        Ui.Text(caption, Theme.Small, Theme.MutedText, align: .5f).Across(0, 12, 20), number.Across(.5f, 1, 36), note.Across(1, -9, 20));

    /// <summary>Drops the rank of the previous country, and requests the rankings.</summary>
    public void OnCountryChanged()
    {
        LastCountryRank = 0;
        Refresh();
    }

    /// <summary>Requests the rankings. The previous ones stay visible until the server responds.</summary>
    public async void Refresh()
    {
        bool isRanked = OnlineServices.Account.State != OnlineState.NoServer;
        Show(world, isRanked ? LastWorldRank : 0);
        change.Set("");
        Show(country, isRanked ? LastCountryRank : 0);
        countryName.Set(Texts.Of(CountryTable.Instance.Get(DataManager.Instance!.GameData.CountryId).Country));
        pendingRequests++;
        ShowRows();
        foreach (var kind in Enum.GetValues<RankKind>())
        {
            lists[kind] = await OnlineServices.Ranks.Read(kind);
            if (!this.Exists()) return;
        }
        pendingRequests--;
        ShowWorld(lists[RankKind.World]?.Own ?? 0);
        if (lists[RankKind.Countries] is { } showsCountries) Show(country, LastCountryRank = showsCountries.Own);
        ShowRows();
    }

    static void Show(Label label, int rank) => label.Set(rank > 0 ? Texts.Number(rank) : "–");

    /// <summary>Shows the worldwide rank. An improvement is green with a plus, a loss red with a minus.</summary>
    void ShowWorld(int rank)
    {
        int before = LastWorldRank;
        if (rank == 0) return;
        Show(world, rank);
        change.Set(before == 0 || before == rank ? "" : $"{(rank < before ? '+' : '-')}{Texts.Number(Math.Abs(before - rank))}");
        change.TextColour = rank < before ? Theme.Green : Theme.Danger;
        LastWorldRank = rank;
    }

    /// <summary>Shows the rankings received last.</summary>
    public void ShowRows()
    {
        bool showsCountries = tabs.Index == 1;
        explanation.Set(Texts.Of(showsCountries ? "Ranked by team rounds won" : "Ranked by total kills"));
        foreach (var old in rows.Content.Children) old.Destroy();
        var list = lists.GetValueOrDefault(showsCountries ? RankKind.Countries : RankKind.Friends);
        if (list is { Rows.Count: > 0 }) foreach (var row in list.Rows)
        {
            var added = rows.Content.Add(Row(row, showsCountries));
            if (row.IsMine) rows.Centre(added);
        }
        else rows.Content.With((Element[])(OnlineServices.Account.State switch
        {
            OnlineState.NoServer => [Note("Choose a server to see your rank."), Open("Choose a server", static () => new ServerPopup())],
            OnlineState.SignedOut => [Note("Sign in to see your rank."), Open("Sign in", static () => new AccountPopup())],
            OnlineState.SignedIn => [Note(list is null ? pendingRequests > 0 ? "One moment..." : "No connection"
                : showsCountries ? "No team rounds won yet." : "No one here yet. Add friends to compare your kills.")],
            _ => [Note(AccountPopup.Explanation)],
        }));
    }

    static Button Open(string caption, Func<Panel> window) => Ui.Button(caption, () => MainMenuManager.Instance!.Open(window()));

    static Label Note(string term) => new(Texts.Of(term), 15, Weight.Medium, Theme.MutedText) { Wraps = true };

    static Element Row(RankRow row, bool isCountry)
    {
        var country = CountryTable.Instance.Get(row.CountryId);
        var me = DataManager.Instance!.GameData;                  // the server learns of a new name and outfit only later
        var (name, outfit) = row.IsMine ? (me.PlayerName, me.EquippedOutfit) : (row.Name, row.Outfit);
        return new Box(row.IsMine ? Theme.Selected.Normal : default) { Size = new(0, 44) }.With(
            new Stack(across: true, gap: 12) { Align = .5f }.Fill(12, 0, 12, 0).With(
                new Label($"{row.Rank}", 16, Weight.Bold, row.Rank == 1 ? Theme.Gold : Theme.MutedText).Sized(22, 0),
                isCountry ? new Picture(country.CountryFlag).Sized(30, 20) : Avatar.Of(name, outfit, size: 30),
                new Label(isCountry ? Texts.Of(country.Country) : name, 16, Weight.Bold) { Grow = 1, Shrinks = true },
                new Label(Texts.Number(row.Score), 16, Weight.Bold, Theme.MutedText)));
    }
}
