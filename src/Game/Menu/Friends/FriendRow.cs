using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Interface;
using Game.Menu.Play;
using Game.Menu.Popups;
using Game.Services;

namespace Game.Menu.Friends;

/// <summary>A friend with their online status and a button to join their room.</summary>
sealed class FriendRow : Element
{
    static readonly uint[] colours = [0xf0513d, 0x4a90ff, 0xf5c842, 0x4fbf5a, 0xef7fb4, 0xf0962a, 0x9d7bf0, 0x39c2bd];

    public FriendRow(Friend friend, Action<string> showError)
    {
        Size = new(0, 50);
        string status = !friend.IsOnline ? "Offline" : friend.Room != "" ? "In a match" : "Online";
        var row = new Stack(across: true, gap: 12) { Align = .5f }.Fill(0, 0, 6, 0).With(
            AvatarOf(friend.Name, friend.IsOnline),
            new Stack(gap: 0) { Grow = 1 }.With(
                new Label(friend.Name, Theme.Normal, Weight.Bold, friend.IsOnline ? Theme.Text : Theme.MutedText),
                new Label(friend.RoomAbout == "" ? Texts.Of(status)
                    : $"{Texts.Of(status)}: {MatchPreferences.ModeTitleOf(friend.RoomAbout)}",
                    Theme.Small, Weight.Medium, Theme.MutedText)));
        if (friend.Room != "") row.Add(Ui.Button("Join", () => FriendsPanel.Join(friend.Room, showError), height: 38).Consequential());
        row.Add(Ui.Icon("close", () => MainMenuManager.Instance!.Open(new MessagePopup("Remove friend?", friend.Name,
            ("Remove", () => OnlineServices.Friends.Remove(friend)), ("Cancel", null))), 32, Theme.Borderless).Faded(.5f));
        Add(row);
    }

    /// <summary>An avatar in a colour derived from the name.</summary>
    public static Element AvatarOf(string name, bool isOnline = true, float size = 38)
    {
        int sum = 0;
        foreach (char letter in name) sum += letter;
        return MenuUi.Avatar(name == "" ? "?" : name, isOnline ? Colour.Hex(colours[sum % colours.Length]) : Theme.FaintText, size).With(
            new Box(new(isOnline ? Theme.Teal : Theme.FaintText, 0, 6, Colour.Hex(0x0a1730), 2)).At(1, 1, 2, 2, 12, 12));
    }
}
