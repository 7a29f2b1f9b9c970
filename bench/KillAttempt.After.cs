using Engine;
using Game.Core;
using Game.Match;
using Game.Menu;
using Game.Online;
using Network;
using Tests;

namespace Benchmarks;

/// <summary>Checks how the remaining games react after the kill.</summary>
sealed partial class KillAttempt
{
    /// <summary>The room closes with its host. Checks that all other players see the reason in the menu.</summary>
    string? AllRead()
    {
        wanting.Clear();
        if (!Until(20, () => All(static g => LobbyOf(g) is null))) return "somebody waits for a dead host";
        NoticedAfter = clock.Elapsed.TotalSeconds - killed;
        var endings = games.Select(static g => g.In(static () => LobbyManager.LastEnding)).ToList();
        Read = string.Join(" / ", endings.Distinct());
        return Until(10, () => All(static g => g.In(() => g.World.ActiveScene == MenuScene.Name && LobbyManager.LastEnding is { } why
            && new Screen(g.World).Shows(Texts.Of(DisconnectMessages.MessageOf(why)))))) ? null : $"somebody does not read why: {Read}";
    }

    /// <summary>Hosts a new game on the same port and starts a match in it.</summary>
    string? PlayAgain()
    {
        try { Host(games[0]); }
        catch (IOException taken) { return taken.Message; }
        wanting.Add(games[1]);
        if (!Until(10, () => All(static g => RoomOf(g)?.Members.Count == 2))) return Say("nobody gets into the next game");
        if (!Until(5, Begin)) return Say("nobody can start the match");
        return Until(30, () => InMatch(static m => m.Players.Count == Places)) ? null : Say("the next match does not begin");
    }

    /// <summary>Another game joins. Checks that it plays with the remaining ones, and that the killed member disappears.</summary>
    string? GoOn()
    {
        games.Add(New());
        foreach (var game in games) if (LobbyOf(game) is null) wanting.Add(game);
        if (!Until(25, () => All(static g => RoomOf(g) is { Me: > 0, Members.Count: 3 })))
            return Say("the dead one stays, or somebody is missing");
        NoticedAfter = clock.Elapsed.TotalSeconds - killed;
        if (games.Count(static g => RoomOf(g)!.IsHost) != 1) return Say("not one host");
        if (!Until(5, () => RoomOf(games[0])!.Phase != Phase.Lobby || Begin())) return Say("nobody can start the match");
        if (!Until(5, () => RoomOf(games[0])!.Phase != Phase.Lobby)) return Say("nobody counts down");
        if (!Until(30, () => InMatch(static m => m.Players.Count == Places))) return Say("somebody is missing in the match");
        bool hasRounds = step is Step.Playing or Step.RoundEnds or Step.Pause && victim != Victim.ServersStarter;
        if (hasRounds && !PlayOn()) return Say("no next round begins");
        Wait(1);
        return games.Select(static g => g.In(Fighters)).Distinct().Count() == 1 ? null : Say("they see different fighters");
    }

    static string Fighters() => string.Join(" ", GameManager.Instance!.Players.Select(static p => p.PlayerId.Id).Order());

    /// <summary>Plays to the end of the round, or from the pause into the next round.</summary>
    bool PlayOn()
    {
        int round = games.Max(static g => g.In(static () => GameManager.Instance!.RoundsPlayed));
        bool isOver = games[0].In(static () => GameManager.Instance!.IsBetweenRounds);
        return Until(60, () => InMatch(m => isOver ? !m.IsBetweenRounds : m.RoundsPlayed > round));
    }

    bool Begin()
    {
        var host = games.Find(static g => RoomOf(g)!.IsHost)!;
        return host.In(static () =>
        {
            if (LobbyManager.Instance is not { MayStart: true } lobby) return false;
            lobby.Connection.Link.SetRoomProperty(RoomKeys.RoundTime, $"{RoundSeconds}");
            lobby.StartMatch();
            return true;
        });
    }

    /// <summary>Adds the state of each game to an error message.</summary>
    string Say(string wrong) => $"{wrong} ({mode}): {string.Join("; ", games.Select(static g => g.In(View)))}";

    static string View()
    {
        if (LobbyManager.Instance is not { Room: var room }) return $"out: {LobbyManager.LastEnding}";
        string members = string.Join(",", room.Members.Select(static m => m.Id));
        string what = $"member {room.Me} of {members}, {room.Phase} {room.Match}, ";
        return what + (GameManager.Instance is not { } match ? World.Current.ActiveScene
            : $"round {match.RoundsPlayed}{(match.IsBetweenRounds ? " is over" : match.IsFrozen ? " waits" : "")}, "
                + $"{match.Players.Count} fighters, {match.SecondsLeft} s");
    }
}
