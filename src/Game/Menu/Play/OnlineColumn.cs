using Engine;
using Engine.Interface;
using Game.Core;
using Game.Interface;
using Game.Online;
using Game.Services;

namespace Game.Menu;

/// <summary>Lists the rooms of friends, joins online matches and hosts new ones.</summary>
sealed class OnlineColumn : BattleColumn
{
    readonly ScrollList rooms = new(gap: 8);
    const string NoFriends = "No friends in a match right now. Play online to meet other players.";
    readonly Label none = Ui.Paragraph(NoFriends);
    readonly CaptionButton quick, open, sign, again, choose;

    public OnlineColumn() : base("globe", "Online")
    {
        Body.With(rooms.Fill(), none.Across(0, 4, 0));
        quick = Ui.Button("Play online", static () => _ = MainMenuManager.Instance!.QuickPlay(), height: 52);
        open = Ui.Button("Create room", () => Go(Open), height: 52);
        sign = Ui.Button("Sign in", () => Go(OnlineServices.Account.SignIn), height: 52);
        again = Ui.Button("Try again", TryAgain, height: 52);
        choose = Ui.Button("Choose a server", static () => MainMenuManager.Instance!.Open(new ServerPopup()), height: 52);
        Foot.With(quick.Growing(), open.Growing(), sign.Growing(), again.Growing(), choose.Growing());
    }

    static Task<string> Open()
    {
        MatchPreferences.ApplyToOwnMatch(online: true);
        return OnlinePlay.Open(MatchPreferences.FriendsOnly, RoomNavigation.IsFree);
    }

    /// <summary>Updates friends, their rooms and the available buttons.</summary>
    public void Refresh()
    {
        foreach (var old in rooms.Content.Children) old.Destroy();
        var playing = OnlineServices.Friends.All.Where(static friend => friend.Room != "").ToList();
        foreach (var friend in playing)
            rooms.Content.Add(new GameRow(Texts.PlainName(friend.Name), NetworkColumn.About(friend.RoomAbout, ""), "",
                () => Go(() => OnlinePlay.Join(friend.Room, RoomNavigation.IsFree))));
        bool isThere = OnlineServices.Rooms.IsAvailable, isIn = OnlineServices.Account.State == AccountState.SignedIn;
        none.Active = !isThere || playing.Count == 0;
        none.Set(Texts.Of(isThere ? NoFriends : OnlineServices.Rooms.Problem));
        bool isKnown = OnlineServices.Rooms.HasServer;
        (quick.Active, open.Active, sign.Active) = (isThere, isThere && isIn, isThere && !isIn);
        (again.Active, choose.Active) = (!isThere && isKnown, !isThere && !isKnown);
        string about = playing.Count == 0 ? "" : Texts.Of("{[VALUE]} friends are playing", new(playing.Count));
        string region = Texts.Of(OnlineServices.Rooms.Region?.Name ?? "");
        Say(!isThere ? Texts.Of("No server available") : about == "" ? region : region == "" ? about : $"{region}, {about}");
    }

    void Wait(bool on)
    {
        Foot.Enabled = !on;
        if (on) Say(Texts.Of("One moment...")); else Refresh();
    }

    /// <summary>Reconnects at once. Automatic attempts become less and less frequent.</summary>
    async void TryAgain()
    {
        const int longEnough = 2000;
        Wait(true);
        OnlineServices.Rooms.ConnectInAdvance();
        await Task.Delay(longEnough);
        if (this.Exists()) Wait(false);
    }

    /// <summary>Runs one request at a time and shows its error, if any.</summary>
    async void Go(Func<Task<string>> way)
    {
        Wait(true);
        string problem = await way();
        if (!this.Exists()) return;
        Wait(false);
        if (problem != "") RoomNavigation.Tell(problem);
    }
}
