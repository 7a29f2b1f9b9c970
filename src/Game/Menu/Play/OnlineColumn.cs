using Engine;
using Engine.Interface;
using Game.Core;
using Game.Interface;
using Game.Menu.Account;
using Game.Menu.Settings;
using Game.Online;
using Game.Services;

namespace Game.Menu.Play;

/// <summary>Lists the rooms of friends, joins online matches and hosts new ones.</summary>
sealed class OnlineColumn : PlayColumn
{
    const string NoFriends = "No friends in a match right now. Play online to meet other players.",
        OnlyBots = "Without a server, you can only play against bots and on your local network.";

    readonly ScrollList rooms = new(gap: 8);
    readonly KeptRows keptRows;
    readonly Label emptyText = Ui.Paragraph(NoFriends), quickPlayText = Ui.Text("", Theme.Small, Theme.MutedText);
    readonly CaptionButton quickPlayButton, createButton, signInButton, retryButton, serverButton;

    public OnlineColumn() : base("globe", "Online")
    {
        keptRows = new(rooms.Content);
        Body.With(rooms.Fill(0, 0, 0, 26), emptyText.Across(0, 4, 0), quickPlayText.Across(1, 0, 20));
        quickPlayButton = Ui.Button("Play online", static () => _ = MainMenuManager.Instance!.QuickPlay(), height: 52);
        createButton = Ui.Button("Create room", () => RunRequest(Open), height: 52);
        signInButton = Ui.Button("Sign in", () => RunRequest(AccountPopup.SignIn), height: 52);
        retryButton = Ui.Button("Try again", TryAgain, height: 52);
        serverButton = Ui.Button("Choose a server", static () => MainMenuManager.Instance!.Open(new ServerPopup()), height: 52);
        Footer.With(quickPlayButton.Growing(), createButton.Growing(), signInButton.Growing(), retryButton.Growing(),
            serverButton.Growing());
    }

    static Task<string> Open()
    {
        MatchPreferences.ApplyToOwnMatch(online: true);
        return OnlinePlay.Open(MatchPreferences.FriendsOnly);
    }

    /// <summary>Updates friends, their rooms and the available buttons.</summary>
    public void Refresh()
    {
        var state = OnlineServices.Account.State;
        bool isAvailable = state is not (OnlineState.NoServer or OnlineState.Unreachable);
        var playing = isAvailable ? OnlineServices.Friends.All.Where(static friend => friend.Room != "").ToList() : [];
        foreach (var room in playing.GroupBy(static friend => (friend.Room, friend.RoomAbout)))
            keptRows.Add(room.Key, () => new MatchRow("", MatchPreferences.ModeTitleOf(room.Key.RoomAbout),
                () => RunRequest(() => OnlinePlay.Join(room.Key.Room)))).ShowName(NamesOf([.. room]));
        keptRows.End();
        emptyText.Active = !isAvailable || playing.Count == 0;
        emptyText.Set(Texts.Of(isAvailable ? NoFriends : state == OnlineState.NoServer ? OnlyBots : OnlineServices.Account.Problem));
        quickPlayButton.Active = isAvailable;
        createButton.Active = state is OnlineState.SignedIn or OnlineState.Connecting;
        signInButton.Active = state == OnlineState.SignedOut;
        retryButton.Active = state == OnlineState.Unreachable;
        serverButton.Active = state == OnlineState.NoServer;
        quickPlayText.Active = isAvailable;
        quickPlayText.Set(Texts.Of("Play online: any arena, up to {[VALUE]} min, with anyone", new(GameValues.QuickPlayRoundTime)));
        string status = playing.Count == 0 ? "" : Texts.Of("{[VALUE]} friends are playing", new(playing.Count));
        string region = Texts.Of(OnlineServices.Rooms.Region?.Name ?? "");
        SetStatus(!isAvailable ? Texts.Of("No server available") : status == "" ? region : region == "" ? status : $"{region}, {status}");
    }

    /// <summary>The first names, and the number of others. More wouldn't be legible.</summary>
    static string NamesOf(Friend[] friends)
    {
        const int most = 3;
        string names = string.Join(", ", friends.Take(most).Select(static friend => Texts.PlainName(friend.Name)));
        return friends.Length > most ? $"{names} +{friends.Length - most}" : names;
    }

    void SetBusy(bool isOn)
    {
        Footer.Enabled = !isOn;
        if (isOn) SetStatus(Texts.Of("One moment...")); else Refresh();
    }

    /// <summary>Reconnects at once. Automatic attempts become less and less frequent.</summary>
    async void TryAgain()
    {
        const int connectMilliseconds = 2000;
        SetBusy(true);
        OnlineServices.Rooms.ConnectInAdvance();
        await Task.Delay(connectMilliseconds);
        if (this.Exists()) SetBusy(false);
    }

    /// <summary>Runs one request at a time and shows its error, if any.</summary>
    async void RunRequest(Func<Task<string>> request)
    {
        SetBusy(true);
        string problem = await request();
        if (!this.Exists()) return;
        SetBusy(false);
        if (problem != "") RoomNavigation.ShowError(problem);
    }
}
