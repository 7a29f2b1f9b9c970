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
    /// <param name="isInOwnRoom">True if the friend is in the same room as the player.</param>
    public FriendRow(Friend friend, bool isInOwnRoom, Action<string> showError)
    {
        Size = new(0, 50);
        string status = isInOwnRoom ? "In your room" : !friend.IsOnline ? "Offline" : friend.Room == "" ? "Online"
            : friend.IsInLobby ? "In a room" : "In a match";
        var row = new Stack(across: true, gap: 12) { Align = .5f }.Fill(0, 0, 6, 0).With(
            Avatar.Of(friend),
            new Stack(gap: 0) { Grow = 1 }.With(
                new Label(friend.Name, Theme.Normal, Weight.Bold, friend.IsOnline ? Theme.Text : Theme.MutedText) { Shrinks = true },
                new Label(friend.RoomAbout == "" || isInOwnRoom ? Texts.Of(status)
                    : $"{Texts.Of(status)}: {MatchPreferences.ModeTitleOf(friend.RoomAbout)}",
                    Theme.Small, Weight.Medium, Theme.MutedText) { Shrinks = true }));
        if (friend.Room != "" && !isInOwnRoom)
            row.Add(Ui.Button("Join", () => FriendsPanel.Join(friend.Room, showError), height: 38).Consequential());
        row.Add(Ui.Icon("close", () => MainMenuManager.Instance!.Open(new MessagePopup("Remove friend?", friend.Name,
            ("Remove", () => OnlineServices.Friends.Remove(friend)), ("Cancel", null))), 32, Theme.Borderless).Faded(.5f));
        Add(row);
    }
}
