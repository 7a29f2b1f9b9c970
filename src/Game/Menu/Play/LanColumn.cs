using System.Net.NetworkInformation;
using System.Net.Sockets;
using Engine;
using Engine.Interface;
using Game.Core;
using Game.Interface;
using Game.Modes;
using Game.Online;
using Game.Services;
using Network.Discovery;

namespace Game.Menu.Play;

/// <summary>Lists matches on the local network and hosts new ones.</summary>
sealed class LanColumn : PlayColumn
{
    const string NoMatches = "No matches yet. Host one so others can join.",
        Firewall = "No matches found. If someone is hosting, allow the game in the firewall of both computers (UDP ports {[STATIC]}).";

    /// <summary>Shown instead if there is no network at all.</summary>
    public const string NoNetwork = "This computer isn't connected to a network.";

    const string PortInUse = "Another program is using the port. Close it and try again.";

    /// <summary>Seconds without a result before the firewall is mentioned. Hosts announce their match every second.</summary>
    const double FirewallHintAfter = 5;

    readonly ScrollList games = new(gap: 8);
    readonly KeptRows rows;
    readonly Label emptyText = Ui.Paragraph(NoMatches);
    BroadcastReceiver? receiver;
    double firewallHintAt;

    public LanColumn() : base("network", "Local network")
    {
        rows = new(games.Content);
        Body.With(games.Fill(), emptyText.Across(0, 4, 0));
        Footer.Add(Ui.Button("Host match", Host, height: 52).Growing());
    }

    /// <summary>Starts or stops searching for matches.</summary>
    public void SetSearching(bool isOn)
    {
        receiver?.Dispose();
        receiver = null;
        firewallHintAt = World.Current.RealTime + FirewallHintAfter;
        emptyText.Set(Texts.Of(NoMatches));
        if (isOn && World.Current.Drawing.HasRenderer)            // Windows may ask the player about the firewall
        {
            try { receiver = new BroadcastReceiver(); }
            catch (SocketException) { emptyText.Set(Texts.Of(PortInUse)); }
        }
        Refresh();
    }

    public void Poll()
    {
        if (receiver is null) return;
        if (receiver.Poll()) Refresh();
        if (World.Current.RealTime < firewallHintAt) return;
        firewallHintAt = World.Current.RealTime + FirewallHintAfter;
        string hint = NetworkInterface.GetIsNetworkAvailable() ? Firewall : NoNetwork;
        emptyText.Set(Texts.Of(hint, new(Static: DisconnectMessages.LocalPorts)));
    }

    void Refresh()
    {
        int count = receiver?.Games.Count ?? 0;
        foreach (var game in receiver?.Games ?? [])
        {
            var data = game.Data;
            bool hasFreeSlot = data.AvailablePlayerCount > 0;
            string name = Texts.PlainName(data.GameName), description = Describe(data.GameMode, data.ArenaName);
            // When several players join at the same time, the row must stay for the next one to press.
            rows.Add((game.Game, game.Address, name, description, hasFreeSlot), () =>
                new MatchRow(name, description, hasFreeSlot ? () => Join(game) : null, hasCount: true))
                .ShowPlayers(data.JoinedPlayerCount, data.MaxPlayers);
        }
        rows.End();
        if (count > 0)
        {
            firewallHintAt = double.PositiveInfinity;             // nothing blocks the game
            emptyText.Set(Texts.Of(NoMatches));
        }
        emptyText.Active = count == 0;
        SetStatus(Texts.Of(receiver is null ? "Can't search for matches" : count == 0 ? "Searching for matches..."
            : "{[VALUE]} matches found", new(count)));
    }

    /// <summary>Describes a match. Names that this version doesn't know are left out.</summary>
    static string Describe(string mode, string arena)
    {
        string rules = MatchPreferences.ModeTitleOf(mode);
        return ArenaPlan.Names.Contains(arena) ? $"{rules}, {Texts.Of(ArenaPlan.TitleOf(arena))}" : rules;
    }

    static void Join(FoundGame game)
    {
        Analytics.LogScreenView("LanJoin");
        RoomMembership.Join(game.Address);
    }

    static void Host()
    {
        MatchPreferences.ApplyToOwnMatch(online: false);
        try { RoomMembership.Host(); }
        catch (Exception problem) when (problem is IOException or SocketException)
        {
            RoomNavigation.ShowError("Couldn't host a match. Check your firewall and try again.");
        }
    }
}
