using Engine;
using Engine.Interface;
using Game.Core;
using Game.Interface;
using Game.Services;

namespace Game.Menu.Play;

/// <summary>Invites friends to an online room. In a local network, it explains how others can join.</summary>
sealed class FriendInvites : Box
{
    readonly ScrollList list = new(gap: 8);
    readonly Label emptyText = Ui.Paragraph(""), caption = new("", Theme.Tiny, Weight.Bold, Theme.FaintText);
    readonly HashSet<string> invited = [], present = [];
    bool isOnline;

    public FriendInvites() : base(Theme.Section) =>
        this.With(caption.At(0, 0, 16, 16), list.Fill(16, 44, 16, 16), emptyText.Across(0, 44, 0, 16, 16));

    /// <summary>Forgets the invitations to the previous room.</summary>
    public void Reset()
    {
        invited.Clear();
        Refresh();
    }

    /// <param name="accounts">Accounts of the players in the room.</param>
    public void ShowFor(bool online, IEnumerable<string> accounts)
    {
        var newAccounts = accounts.ToHashSet();
        if (online == isOnline && present.SetEquals(newAccounts)) return;
        isOnline = online;
        present.Clear();
        present.UnionWith(newAccounts);
        Refresh();
    }

    public void Refresh()
    {
        foreach (var old in list.Content.Children) old.Destroy();
        var all = isOnline ? OnlineServices.Friends.All : [];
        foreach (var friend in all.OrderByDescending(static f => f.IsOnline)) list.Content.Add(Row(friend));
        caption.Set(Texts.Of(isOnline ? "INVITE FRIENDS" : "HOW TO JOIN"));
        emptyText.Active = all.Count == 0;
        emptyText.Set(Texts.Of(isOnline ? "Add friends to invite them here."
            : "Anyone on your network can join from Play > Match."));
    }

    Button Row(Friend friend)
    {
        bool isHere = present.Contains(friend.Id), isInvited = isHere || invited.Contains(friend.Id);
        string state = isHere ? "In room" : isInvited ? "Invited" : friend.IsOnline ? "Online" : "Offline";
        var status = Ui.Text(state, Theme.Small, Theme.MutedText);
        var row = new Button(isInvited ? Theme.SelectedCard : Theme.Card, () => Invite(friend, status))
            { Size = new(0, 50), Enabled = !isInvited }.Consequential();
        return row.With(new Stack(across: true, gap: 12) { Align = .5f }.Fill(10, 0, 14, 0).With(
            MenuUi.Avatar(friend.Name, friend.IsOnline ? Theme.Teal : Theme.FaintText, 32),
            new Label(Texts.PlainName(friend.Name), 15, Weight.Bold, Theme.Text) { Grow = 1 }, status));
    }

    async void Invite(Friend friend, Label status)
    {
        if (!invited.Add(friend.Id)) return;
        string problem = await OnlineServices.Friends.Invite(friend);
        if (problem == "") Refresh();
        else
        {
            invited.Remove(friend.Id);
            if (status.Exists()) status.Set(Texts.Of(problem));
        }
    }
}
