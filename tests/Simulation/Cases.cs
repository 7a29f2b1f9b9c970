/*
 * Describes scripted matches, each as a function from the number of a try to a Scenario. The
 * number can shift the moment of an action or select the mode, the arena or the device, so that
 * events which race each other meet in several orders instead of by luck. Play does the common
 * part: it lets the first players join, adds the actions of the case and ends with a comparison of
 * the devices. What Play has no parameter for, such as the arena or the players' settings, a case
 * replaces in the finished Scenario using a with expression.
 */
namespace Simulation;

/// <summary>Regression test for a fixed fault: a short scenario, played several times with different timing.</summary>
sealed record Case(string Name, int Tries, Func<int, Scenario> Try);

/// <summary>
/// All regression tests. Rounds last 300 seconds, so only actions end them. A match starts 7 seconds after its first players have joined,
/// and weapons work after 14.
/// </summary>
static class Cases
{
    /// <summary>
    /// Takes the place of a device number in an action that is meant for the host. Cases with two
    /// rooms, such as alone-in-two-rooms, name devices 0 and 1 instead, because there the host
    /// would be ambiguous.
    /// </summary>
    const int Host = ScenarioAction.Host;
    const string Survival = "SurvivalMatch", Teams = "TeamdeathMatch";

    /// <summary>
    /// The number n has to stay below Tries, because some cases use it as an index: new-host reads
    /// Modes[n] with 4 tries, so more tries would need n % 4, as in hosts-hang. Times are seconds
    /// from the start. In newcomer the third player joins at 20, 20.25 and so on up to 21.75. In
    /// opponents-leave, n % 2 and 2 + n / 2 give the pairs 0 and 2, 1 and 2, 0 and 3, 1 and 3.
    /// Devices count from 0, so with players: 2 a later Join of device 2 brings a newcomer.
    /// </summary>
    public static readonly Case[] All =
    [
        new("new-host", 4, static n => Play(75, players: 2, bots: 7, mode: MatchView.Modes[n], actions:
            [new(25, ActionKind.LeaveToMenu, Host), new(45, ActionKind.Join, 2)])),

        new("host-hangs", 4, static n => Play(75, players: 3, bots: 4, mode: MatchView.Modes[n], actions:
            [new(25, ActionKind.Stall, Host, 20), new(31, ActionKind.Join, 3)])),

        new("hosts-hang", 8, static n => Play(80, players: 4, bots: 4, mode: MatchView.Modes[n % 4], actions:
            [new(25, ActionKind.Stall, Host, 20), new(31.2 + .2 * n, ActionKind.Stall, Host, 7), new(33, ActionKind.Join, 4)])),

        new("round-begins-late", 8, static n => Play(105, players: 3, bots: 3, mode: MatchView.Modes[n % 4], actions:
            new ScenarioAction(54 + .5 * n, n % 2 == 0 ? ActionKind.Interrupt : ActionKind.Stall, 1 + n / 4, 4.5)) with
            { RoundSeconds = 35 }),

        new("bots-outlive-host", 4, static n => Play(40, players: 2, bots: 5, mode: Survival, actions:
            [new(12.5, ActionKind.Die, 0), new(12.5, ActionKind.Die, 1),
                new(13 + .5 * n, n % 2 == 0 ? ActionKind.LeaveToMenu : ActionKind.Stall, Host, 8)])),

        new("newcomer", 8, static n => Play(45, players: 2, actions: new ScenarioAction(20 + .25 * n, ActionKind.Join, 2))),

        new("join-in-pause", 12, static n => Play(60, players: 2, actions:
            [new(20, ActionKind.EndRound, Host), new(20.05 + n, ActionKind.Join, 2)])),

        new("load-as-round-ends", 12, static n => Play(80, players: 2, mode: Survival, actions:
            [new(20, ActionKind.Join, 2), new(20.6 + .1 * n, ActionKind.EndRound, Host), new(26, ActionKind.LeaveToMenu, 0),
                new(26.5, ActionKind.LeaveToMenu, 1), new(29, ActionKind.Join, 3)])),

        new("two-load", 8, static n => Play(75, players: 1, bots: 3, actions:
            [new(20, ActionKind.Join, 1), new(20, ActionKind.Join, 2), new(20.5, ActionKind.Stall, 1, 1),
                new(20.9 + .15 * n, ActionKind.LeaveToMenu, Host)])),

        new("next-arena", 12, static n => Play(90, players: 2, room: RoomKind.QuickPlay, actions:
            [new(15, ActionKind.EndRound, Host), new(20, ActionKind.EndIntermission, Host), new(30, ActionKind.EndRound, Host),
                new(43 + .25 * n, ActionKind.Join, 2), new(43.7 + .25 * n, ActionKind.Stall, 2, .5)])),

        new("alone-in-two-rooms", 8, static n => Play(90, players: 2, bots: 7, room: RoomKind.QuickPlay, actions:
            [new(15, ActionKind.EndRound, 0), new(20, ActionKind.EndIntermission, 0), new(25, ActionKind.EndRound, 0),
                new(15 + n, ActionKind.EndRound, 1), new(21 + n, ActionKind.EndIntermission, 1), new(27 + n, ActionKind.EndRound, 1)])
            with { Players = [new(30, new(.04, .02)), new(30, new(.1, .03), Room: "another")] }),

        new("death-while-joining", 12, static n => Play(50, players: 4, mode: Survival, actions:
            [new(20, ActionKind.Join, 4), new(20.5 + .1 * n, ActionKind.Die, 1), new(20.6 + .1 * n, ActionKind.Die, 2)])),

        new("second-leaves", 4, static n => Play(50, players: 4, bots: 3, actions: new ScenarioAction(20 + n, ActionKind.LeaveToMenu, 1))),

        new("join-as-round-begins", 12, static n => Play(50, players: 2, actions:
            [new(18, ActionKind.EndRound, Host), new(25 - .3 - .05 * n, ActionKind.Join, 2),
                new(25, ActionKind.EndIntermission, Host)])),

        new("interrupted-death", 12, static n => Play(50, players: 3, actions:
            [new(20, ActionKind.Die, 1), new(20.5 + .25 * n, ActionKind.Interrupt, 1, 3 + .15 * n)])),

        new("leave-with-host", 8, static n => Play(60, players: 4, bots: 4, actions:
            [new(25, ActionKind.LeaveToMenu, 2), new(25.05 + .05 * n, ActionKind.LeaveToMenu, Host)])),

        new("host-killed-in-pause", 6, static n => Play(75, players: 3, actions:
            [new(20, ActionKind.EndRound, Host), new(21 + 2 * n, ActionKind.Kill, Host), new(23 + 2 * n, ActionKind.Join, 3)])),

        new("come-and-go", 2, static _ => Play(900, players: 2, bots: 3, actions:
            [.. Enumerable.Range(0, 28).SelectMany(static i => (ScenarioAction[])
                [new(20 + 30 * i, ActionKind.LeaveToMenu, 1), new(30 + 30 * i, ActionKind.ReturnToRoom, 1)])])),

        new("opponents-leave", 4, static n => Play(75, players: 4, mode: Teams, actions:
            [new(20, ActionKind.LeaveToMenu, n % 2), new(21, ActionKind.LeaveToMenu, 2 + n / 2), new(27, ActionKind.EndRound, Host)])),

        new("team-leaves", 3, static n => Play(70, players: 3, mode: Teams, actions: new ScenarioAction(20, ActionKind.LeaveToMenu, n))),

        new("even-teams", 12, static n => Play(50, players: 1 + n % 3, bots: 7, mode: Teams, actions:
            new ScenarioAction(20 + .3 * n, ActionKind.Join, 3))),

        new("raised-shield", 4, static n => Play(50, players: 3, bots: 3, actions:
            [new(21 + .5 * n, ActionKind.Die, 0), new(23 + .5 * n, ActionKind.Die, 1), new(25 + .5 * n, ActionKind.Die, 2)]) with
            { Players = [.. Enumerable.Repeat(new SimulatedPlayer(30, new(.04, .02), Gun: 40), 3)] }),

        new("watch-survival", 4, static n => Play(45, players: 2, bots: 5, mode: Survival, actions:
            new ScenarioAction(18 + .5 * n, ActionKind.Join, 2))),

        new("compare-in-pause", 4, static n => Play(66.5, players: 2, bots: 5, mode: MatchView.Modes[n], actions:
            [new(60, ActionKind.EndRound, Host), new(61, ActionKind.Join, 2)])),

        new("smooth-movement", MatchView.Arenas.Length, static n => Play(110, players: 3, bots: 4, mode: MatchView.Modes[n % 2], actions:
            new ScenarioAction(30, ActionKind.Join, 3)) with
            {
                Arena = MatchView.Arenas[n],
                Players = [.. new[] { 30, 60, 60, 60 }.Select(static rate => new SimulatedPlayer(rate, new(.04, Loss: 0)))],
            }),

        new("sounds", MatchView.Arenas.Length, static n => Play(150, players: 3, bots: 4, mode: MatchView.Modes[n % 2], actions:
            new ScenarioAction(30, ActionKind.Join, 3)) with { Arena = MatchView.Arenas[n], ComparesSounds = true }),
    ];

    /// <param name="players">Number of players who join at the start.</param>
    static Scenario Play(double seconds, int players, int bots = 0, string mode = "DeathMatch", RoomKind room = RoomKind.Online,
        params ScenarioAction[] actions)
    {
        // The first players join half a second apart, in the order of their numbers: with four
        // players at 0, 0.5, 1 and 1.5 seconds. Device 0 is therefore the first to arrive.
        var joining = Enumerable.Range(0, players).Select(static i => new ScenarioAction(.5 * i, ActionKind.Join, i));
        // The comparison comes last and at the very end of the match, so changes made by the
        // actions have had time to reach all devices. The array isn't sorted by time:
        // alone-in-two-rooms lists an action at 25 seconds before one at 15 + n.
        ScenarioAction[] all = [.. joining, .. actions,
            new(seconds, ActionKind.Compare)];
        // Counts the devices from the highest number in use, so that those who join later are
        // included: newcomer starts with devices 0 and 1, its action names device 2, and the
        // result is 3. The sequence is never empty, as it contains at least the comparison.
        int devices = all.Max(static action => action.Device) + 1;
        // All devices get equal settings. A case that replaces Players has to list one for each
        // device itself, because the number isn't worked out again: smooth-movement uses devices 0
        // to 3 and lists four rates.
        return new(1, [.. Enumerable.Repeat(new SimulatedPlayer(30, new(.04, .02)), devices)], all)
        {
            Mode = mode, Arena = "RuinKorrid", Room = room, Bots = bots, Seconds = seconds,
        };
    }
}
