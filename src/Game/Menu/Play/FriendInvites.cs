using Engine;
using Engine.Interface;
using Game.Core;
using Game.Interface;
using Game.Services;

namespace Game.Menu;

/// <summary>Invites friends to an online room. In a local network, it explains how others can join.</summary>
sealed class FriendInvites : Box
{
    readonly ScrollList list = new(gap: 8);
    readonly Label none = Ui.Paragraph(""), caption = new("", Theme.Tiny, Weight.Bold, Theme.Faint);
    readonly HashSet<string> called = [], present = [];
    bool isOnline;

    public FriendInvites() : base(Theme.Ground) =>
        this.With(caption.At(0, 0, 16, 16), list.Fill(16, 44, 16, 16), none.Across(0, 44, 0, 16, 16));

    /// <summary>Forgets the invitations to the previous room.</summary>
    public void Reset()
    {
        called.Clear();
        Refresh();
    }

    /// <param name="accounts">Accounts of the players in the room.</param>
    public void ShowFor(bool online, IEnumerable<string> accounts)
    {
        var now = accounts.ToHashSet();
        if (online == isOnline && present.SetEquals(now)) return;
        isOnline = online;
        present.Clear();
        present.UnionWith(now);
        Refresh();
    }

    public void Refresh()
    {
        foreach (var old in list.Content.Children) old.Destroy();
        var all = isOnline ? OnlineServices.Friends.All : [];
        foreach (var friend in all.OrderByDescending(static f => f.IsOnline)) list.Content.Add(Row(friend));
        caption.Set(Texts.Of(isOnline ? "INVITE FRIENDS" : "HOW TO JOIN"));
        none.Active = all.Count == 0;
        none.Set(Texts.Of(isOnline ? "Add friends to invite them here."
            : "Anyone on your network can join from Play > Match."));
    }

    Button Row(Friend friend)
    {
        bool isHere = present.Contains(friend.Id), isCalled = isHere || called.Contains(friend.Id);
        var about = Ui.Text(isHere ? "In room" : isCalled ? "Invited" : friend.IsOnline ? "Online" : "Offline", Theme.Small, Theme.Soft);
        var row = new Button(isCalled ? Theme.CardChosen : Theme.Card, () => Call(friend, about)) { Size = new(0, 50), Enabled = !isCalled }
            .Consequential();
        return row.With(new Stack(across: true, gap: 12) { Align = .5f }.Fill(10, 0, 14, 0).With(
            MenuUi.Face(friend.Name, friend.IsOnline ? Theme.Teal : Theme.Faint, 32),
            new Label(Texts.PlainName(friend.Name), 15, Weight.Bold, Theme.Ink) { Grow = 1 }, about));
    }

    async void Call(Friend friend, Label about)
    {
        if (!called.Add(friend.Id)) return;
        string problem = await OnlineServices.Friends.Invite(friend);
        if (problem == "") Refresh();
        else
        {
            called.Remove(friend.Id);
            if (about.Exists()) about.Set(Texts.Of(problem));
        }
    }
}
