using Engine;
using Engine.Interface;
using Game.Core;
using Game.Interface;
using Game.Menu.Friends;
using Game.Services;

namespace Game.Menu.Play;

/// <summary>Invites friends to an online room. In a local network, it explains how others can join.</summary>
sealed class FriendInvites : Box
{
    /// <summary>Seconds until a friend can be invited again.</summary>
    const double InvitationSeconds = 30;

    readonly ScrollList list = new(gap: 8);
    readonly KeptRows rows;
    readonly Label emptyText = Ui.Paragraph(""), caption = new("", Theme.Tiny, Weight.Bold, Theme.FaintText);
    readonly TextInput search = FriendsPanel.SearchField("Search friends");
    readonly CaptionButton inviteAll;
    readonly Stack searchRow;
    readonly Dictionary<string, double> invited = [];
    readonly HashSet<string> present = [];
    bool isOnline;

    public FriendInvites() : base(Theme.Section)
    {
        rows = new(list.Content);
        search.Changed += _ => Refresh();
        inviteAll = Ui.Button("Invite all", InviteAll, height: 44);
        searchRow = Ui.Row(search.Growing(), inviteAll.Consequential());
        this.With(caption.At(0, 0, 16, 16), searchRow.Across(0, 40, 44, 16, 16), list.Fill(16, 94, 16, 16),
            emptyText.Across(0, 44, 0, 16, 16));
    }

    /// <summary>Forgets the invitations to the previous room, and the search.</summary>
    public void Reset()
    {
        invited.Clear();
        search.Text = "";
        Refresh();
    }

    /// <param name="accounts">Accounts of the players in the room.</param>
    public void ShowFor(bool online, IEnumerable<string> accounts)
    {
        var newAccounts = accounts.ToHashSet();
        if (online == isOnline && present.SetEquals(newAccounts)) return;
        isOnline = online;
        foreach (string gone in present.Except(newAccounts)) invited.Remove(gone);
        present.Clear();
        present.UnionWith(newAccounts);
        Refresh();
    }

    /// <summary>Lets the player repeat invitations that weren't accepted. Call it every frame.</summary>
    public void Update()
    {
        foreach (var (friend, time) in invited)
            if (World.Current.RealTime > time + InvitationSeconds)
            {
                invited.Remove(friend);
                Refresh();
            }
    }

    public void Refresh()
    {
        var all = isOnline ? OnlineServices.Friends.All : [];
        Friend[] found = isOnline ? [.. FriendsPanel.Matching(search.Text.Trim()).OrderByDescending(static f => f.IsOnline)] : [];
        foreach (var friend in found)
        {
            string state = StateOf(friend);
            rows.Add((friend, state), () => Row(friend, state));
        }
        rows.End();
        caption.Set(Texts.Of(isOnline ? "INVITE FRIENDS" : "HOW TO JOIN"));
        searchRow.Active = all.Count > 0;
        inviteAll.Enabled = found.Any(CanInvite);
        emptyText.Active = all.Count == 0;
        emptyText.Set(Texts.Of(!isOnline ? "Anyone on your network can join from Play > Match."
            : OnlineServices.Account.State == OnlineState.SignedIn ? "Add friends to invite them here." : "Sign in to invite friends."));
    }

    string StateOf(Friend friend) => present.Contains(friend.Id) ? "In your room" : invited.ContainsKey(friend.Id) ? "Invited"
        : friend.IsOnline ? "Online" : "Offline";

    bool CanInvite(Friend friend) => StateOf(friend) == "Online";

    Button Row(Friend friend, string state)
    {
        bool isInvited = state is "In your room" or "Invited";
        var status = Ui.Text(state, Theme.Small, Theme.MutedText);
        var row = new Button(isInvited ? Theme.SelectedCard : Theme.Card, () => Invite(friend, status))
            { Size = new(0, 50), Enabled = !isInvited }.Consequential();
        return row.With(new Stack(across: true, gap: 12) { Align = .5f }.Fill(10, 0, 14, 0).With(
            Avatar.Of(friend, 32),
            new Label(Texts.PlainName(friend.Name), 15, Weight.Bold, Theme.Text) { Grow = 1, Shrinks = true }, status));
    }

    async void Invite(Friend friend, Label status)
    {
        if (await Invite(friend) is not Terms.Done and var problem && status.Exists()) status.Set(Texts.Of(problem));
    }

    async Task<string> Invite(Friend friend)
    {
        if (!invited.TryAdd(friend.Id, World.Current.RealTime)) return Terms.Done;
        string problem = await OnlineServices.Friends.Invite(friend);
        if (problem != Terms.Done) invited.Remove(friend.Id);
        if (this.Exists()) Refresh();
        return problem;
    }

    /// <summary>Invites all listed friends who are online, until the server has had enough.</summary>
    async void InviteAll()
    {
        foreach (var friend in FriendsPanel.Matching(search.Text.Trim()).Where(CanInvite).ToArray())
            if (await Invite(friend) != Terms.Done) return;
    }
}
