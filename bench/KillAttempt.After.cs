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
    string? AllSeeReason()
    {
        outside.Clear();
        if (!Until(20, () => All(static g => LobbyOf(g) is null))) return "a player still waits for the killed host";
        NoticedAfter = clock.Elapsed.TotalSeconds - killedAt;
        var endings = games.Select(static g => g.In(static () => RoomMembership.LastEnding)).ToList();
        Reasons = string.Join(" / ", endings.Distinct());
        bool isLocal = !IsOnline;
        bool areShown = Until(10, () => All(g => g.In(() => g.World.ActiveScene == MenuScene.Name && RoomMembership.LastEnding is { } why
            && new Screen(g.World).Shows(Texts.Of(DisconnectMessages.MessageOf(why, isLocal))))));
        return areShown ? null : $"a player does not see the reason: {Reasons}";
    }

    /// <summary>Hosts a new game on the same port and starts a match in it.</summary>
    string? HostAgain()
    {
        try { Host(games[0]); }
        catch (IOException taken) { return taken.Message; }
        outside.Add(games[1]);
        if (!Until(10, () => All(static g => RoomOf(g)?.Members.Count == 2))) return Describe("nobody can join the next game");
        if (!Until(5, StartMatch)) return Describe("nobody can start the match");
        return Until(30, () => InMatch(static m => m.Players.Count == Places)) ? null : Describe("the next match does not begin");
    }

    /// <summary>Another game joins. Checks that it plays with the remaining ones, and that the killed member disappears.</summary>
    string? ContinueMatch()
    {
        games.Add(StartGame());
        foreach (var game in games) if (LobbyOf(game) is null) outside.Add(game);
        if (!Until(25, () => All(static g => RoomOf(g) is { Me: > 0, Members.Count: 3 })))
            return Describe("the killed member is still there, or another is missing");
        NoticedAfter = clock.Elapsed.TotalSeconds - killedAt;
        if (games.Count(static g => RoomOf(g)!.IsHost) != 1) return Describe("there must be exactly one host");
        if (!Until(5, () => RoomOf(games[0])!.Phase != Phase.Lobby || StartMatch())) return Describe("nobody can start the match");
        if (!Until(5, () => RoomOf(games[0])!.Phase != Phase.Lobby)) return Describe("the countdown does not start");
        if (!Until(30, () => InMatch(static m => m.Players.Count == Places))) return Describe("a player is missing in the match");
        bool hasRounds = step is Step.Playing or Step.RoundEnds or Step.Pause && victim != Victim.LocalServerStarter;
        if (hasRounds && !FinishRound()) return Describe("no next round begins");
        Wait(1);
        return games.Select(static g => g.In(PlayerIds)).Distinct().Count() == 1 ? null : Describe("the games show different players");
    }

    static string PlayerIds() => string.Join(" ", GameManager.Instance!.Players.Select(static p => p.PlayerId.Id).Order());

    /// <summary>Plays to the end of the round, or from the pause into the next round.</summary>
    bool FinishRound()
    {
        int round = games.Max(static g => g.In(static () => GameManager.Instance!.RoundsPlayed));
        bool isOver = games[0].In(static () => GameManager.Instance!.IsBetweenRounds);
        return Until(60, () => InMatch(m => isOver ? !m.IsBetweenRounds : m.RoundsPlayed > round));
    }

    /// <summary>Starts a match as the host does. Returns false if that isn't possible yet.</summary>
    bool StartMatch()
    {
        var host = games.Find(static g => RoomOf(g)!.IsHost)!;
        return host.In(static () =>
        {
            if (RoomMembership.Instance is not { MayStart: true } lobby) return false;
            lobby.Connection.Link.SetRoomProperty(RoomKeys.RoundTime, $"{RoundSeconds}");
            lobby.StartMatch();
            return true;
        });
    }

    /// <summary>Adds the state of each game to an error message.</summary>
    string Describe(string error) => $"{error} ({mode}): {string.Join("; ", games.Select(static g => g.In(StateOf)))}";

    static string StateOf()
    {
        if (RoomMembership.Instance is not { Room: var room }) return $"out: {RoomMembership.LastEnding}";
        string members = string.Join(",", room.Members.Select(static m => m.Id));
        string what = $"member {room.Me} of {members}, {room.Phase} {room.Match}, ";
        return what + (GameManager.Instance is not { } match ? World.Current.ActiveScene
            : $"round {match.RoundsPlayed}{(match.IsBetweenRounds ? " is over" : match.IsFrozen ? " waits" : "")}, "
                + $"{match.Players.Count} players, {match.SecondsLeft} s");
    }
}
