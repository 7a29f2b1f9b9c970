using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Interface;
using Game.Menu.Play;
using Game.Services;
using Network.Service;

namespace Game.Menu.Friends;

/// <summary>An invitation or request that awaits an answer.</summary>
sealed class InboxRow : Box
{
    const int CharactersPerLine = 36;

    public InboxRow(InboxMessage message, Action<string> showError)
        : base(new(Colour.Hex(0xffc14a, .12f), 0, 10, Colour.Hex(0xffc14a, .5f), 1))
    {
        bool isRoom = message.Type == InboxMessageType.RoomInvitation, isNews = message.Type == InboxMessageType.News;
        string text = isRoom ? MatchPreferences.ModeTitleOf(message.Text)
            : message.Type == InboxMessageType.FriendRequest ? Texts.Of("wants to be your friend")
            : Texts.PlainName(message.Text, Limits.MaxPropertyLength);
        string name = isNews ? "Zantorix" : Texts.PlainName(message.FromName);
        var sender = OnlineServices.Friends.All.FirstOrDefault(friend => friend.Id == message.From);
        var row = new Stack(across: true, gap: 12) { Align = .5f }.Fill(10, 0, 8, 0).With(Avatar.Of(name, sender?.Outfit),
            new Stack(gap: 0) { Grow = 1 }.With(new Label(name, Theme.Normal, Weight.Bold) { Shrinks = true },
                new Label(text, Theme.Small, Weight.Medium, Theme.MutedText) { Wraps = isNews, Shrinks = !isNews }));
        Size = new(0, isNews ? 50 + 18 * (text.Length / CharactersPerLine + 1) : 60);
        if (!isNews)
            row.Add(Ui.Button(isRoom ? "Join" : "Accept", () => FriendsPanel.Accept(message, showError), height: 38).Consequential());
        row.Add(Ui.Icon("close", () => FriendsPanel.Decline([message]), 36, Theme.Borderless).Consequential());
        Add(row);
    }
}
