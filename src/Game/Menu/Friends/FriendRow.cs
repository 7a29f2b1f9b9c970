using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Interface;
using Game.Services;

namespace Game.Menu;

/// <summary>A friend with their online status and a button to join their room.</summary>
sealed class FriendRow : Element
{
    static readonly uint[] colours = [0xf0513d, 0x4a90ff, 0xf5c842, 0x4fbf5a, 0xef7fb4, 0xf0962a, 0x9d7bf0, 0x39c2bd];

    public FriendRow(Friend friend, Action<string> say)
    {
        Size = new(0, 50);
        string state = !friend.IsOnline ? "Offline" : friend.Room != "" ? "In a match" : "Online";
        var row = new Stack(across: true, gap: 12) { Align = .5f }.Fill(0, 0, 6, 0).With(
            FaceOf(friend.Name, friend.IsOnline),
            new Stack(gap: 0) { Grow = 1 }.With(new Label(friend.Name, Theme.Normal, Weight.Bold, friend.IsOnline ? Theme.Ink : Theme.Soft),
                new Label(friend.RoomAbout == "" ? Texts.Of(state) : $"{Texts.Of(state)}: {NetworkColumn.About(friend.RoomAbout, "")}",
                    Theme.Small, Weight.Medium,
                    Theme.Soft)));
        if (friend.Room != "") row.Add(Ui.Button("Join", () => FriendsPanel.Join(friend.Room, say), height: 38).Consequential());
        row.Add(Ui.Icon("close", () => MainMenuManager.Instance!.Open(new MessagePopup("Remove friend?", friend.Name,
            ("Remove", () => OnlineServices.Friends.Remove(friend)), ("Cancel", null))), 32, Theme.Bare).Faded(.5f));
        Add(row);
    }

    /// <summary>An avatar in a colour derived from the name.</summary>
    public static Element FaceOf(string name, bool isOnline = true, float size = 38)
    {
        int sum = 0;
        foreach (char letter in name) sum += letter;
        return MenuUi.Face(name == "" ? "?" : name, isOnline ? Colour.Hex(colours[sum % colours.Length]) : Theme.Faint, size).With(
            new Box(new(isOnline ? Theme.Teal : Theme.Faint, 0, 6, Colour.Hex(0x0a1730), 2)).At(1, 1, 2, 2, 12, 12));
    }
}

/// <summary>An invitation or request that awaits an answer.</summary>
sealed class LetterRow : Box
{
    const int MostText = 400, LettersInLine = 36;

    public LetterRow(InboxMessage letter, Action<string> say) : base(new(Colour.Hex(0xffc14a, .12f), 0, 10, Colour.Hex(0xffc14a, .5f), 1))
    {
        bool room = letter.Kind == InboxMessageKind.RoomInvitation;
        string about = room ? NetworkColumn.About(letter.Text, "")
            : letter.Kind == InboxMessageKind.FriendRequest ? Texts.Of("wants to be your friend")
            : Texts.PlainName(letter.Text, MostText);
        string name = letter.Kind == InboxMessageKind.News ? "Zantorix" : Texts.PlainName(letter.FromName);
        var row = new Stack(across: true, gap: 12) { Align = .5f }.Fill(10, 0, 8, 0).With(FriendRow.FaceOf(name),
            new Stack(gap: 0) { Grow = 1 }.With(new Label(name, Theme.Normal, Weight.Bold),
                new Label(about, Theme.Small, Weight.Medium, Theme.Soft) { Wraps = letter.Kind == InboxMessageKind.News }));
        Size = new(0, letter.Kind == InboxMessageKind.News ? 50 + 18 * (about.Length / LettersInLine + 1) : 60);
        if (letter.Kind != InboxMessageKind.News)
            row.Add(Ui.Button(room ? "Join" : "Accept", () => FriendsPanel.Accept(letter, say), height: 38).Consequential());
        row.Add(Ui.Icon("close", () => OnlineServices.Friends.Answer(letter, accept: false), 36, Theme.Bare));
        Add(row);
    }
}
