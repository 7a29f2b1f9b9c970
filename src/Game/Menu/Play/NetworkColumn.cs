using System.Net.Sockets;
using Engine;
using Engine.Interface;
using Game.Core;
using Game.Interface;
using Game.Modes;
using Game.Online;
using Network.Discovery;

namespace Game.Menu;

/// <summary>Lists matches on the local network and hosts new ones.</summary>
sealed class NetworkColumn : BattleColumn
{
    readonly ScrollList games = new(gap: 8);
    const string NoMatches = "No matches yet. Host one so others can join.",
        Firewall = "No matches found. If someone is hosting, allow the game in the firewall of both computers (UDP port {[STATIC]}).";

    /// <summary>Seconds without a result before the firewall is mentioned. Hosts announce their match every second.</summary>
    const double LongEnough = 5;

    readonly Label none = Ui.Paragraph(NoMatches);
    BroadcastReceiver? receiver;
    double hintsAt;

    public NetworkColumn() : base("network", "Local network")
    {
        Body.With(games.Fill(), none.Across(0, 4, 0));
        Foot.Add(Ui.Button("Host match", Host, height: 52).Growing());
    }

    /// <summary>Starts or stops searching for matches.</summary>
    public void Listen(bool on)
    {
        receiver?.Dispose();
        receiver = null;
        string problem = "";
        hintsAt = World.Current.RealTime + LongEnough;
        none.Set(Texts.Of(NoMatches));
        if (on)
        {
            try { receiver = new BroadcastReceiver(); }
            catch (SocketException) { problem = "Can't search for matches: another program is using the port. Close it and try again."; }
        }
        Refresh(problem);
    }

    public void Hear()
    {
        if (receiver is null) return;
        if (receiver.Poll()) Refresh();
        if (World.Current.RealTime < hintsAt) return;
        hintsAt = double.MaxValue;
        none.Set(Texts.Of(Firewall, new(Static: $"{BroadcastData.Port}")));
    }

    void Refresh(string problem = "")
    {
        foreach (var old in games.Content.Children) old.Destroy();
        int count = receiver?.Games.Count ?? 0;
        foreach (var game in receiver?.Games ?? [])
        {
            var data = game.Data;
            bool free = data.AvailablePlayerCount > 0;
            games.Content.Add(new GameRow(Texts.PlainName(data.GameName), About(data.GameMode, data.KorridName),
                $"{data.JoinedPlayerCount}/{data.MaxPlayers}", free ? () => Join(game) : null));
        }
        none.Active = count == 0;
        Say(Texts.Of(problem != "" ? problem
            : count == 0 ? "Searching for matches..." : "{[VALUE]} matches found", new(count)));
    }

    /// <summary>Describes a match. Names that this version doesn't know are left out.</summary>
    public static string About(string mode, string arena)
    {
        string rules = Texts.Of(MatchPreferences.ModeOf(mode));
        return MainMenuManager.ArenaNames.Contains(arena) ? $"{rules}, {Texts.Of(ArenaPlan.TitleOf(arena))}" : rules;
    }

    static void Join(FoundGame game) => LobbyManager.Join(game.Address);

    static void Host()
    {
        MatchPreferences.ApplyToOwnMatch(online: false);
        try { LobbyManager.Host(); }
        catch (Exception refused) when (refused is IOException or SocketException)
        {
            RoomNavigation.Tell("Couldn't host a match. Check your firewall and try again.");
        }
    }
}
