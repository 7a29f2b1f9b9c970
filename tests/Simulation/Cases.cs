namespace Simulation;

/// <summary>A short scenario for a fault that has been fixed, played several times: each try shifts the decisive moment.</summary>
sealed record Case(string Name, int Tries, Func<int, Scenario> Try);

/// <summary>
/// Add one for every fixed fault. Rounds last 300 seconds, so that only acts end them. A match that is joined at once begins after
/// 7 seconds, and its weapons work after 14.
/// </summary>
static class Cases
{
    const int Host = Act.Host;
    const string Survival = "SurvivalMatch", Teams = "TeamdeathMatch";

    public static readonly Case[] All =
    [
        new("new-host", 4, static n => Play(75, players: 2, bots: 7, mode: MatchView.Modes[n], acts:
            [new(25, ActKind.LeaveToMenu, Host), new(45, ActKind.Join, 2)])),

        new("newcomer", 8, static n => Play(45, players: 2, acts: new Act(20 + .25 * n, ActKind.Join, 2))),

        new("join-in-pause", 12, static n => Play(60, players: 2, acts:
            [new(20, ActKind.EndRound, Host), new(20.05 + n, ActKind.Join, 2)])),

        new("load-as-round-ends", 12, static n => Play(80, players: 2, mode: Survival, acts:
            [new(20, ActKind.Join, 2), new(20.6 + .1 * n, ActKind.EndRound, Host), new(26, ActKind.LeaveToMenu, 0),
                new(26.5, ActKind.LeaveToMenu, 1), new(29, ActKind.Join, 3)])),

        new("two-load", 8, static n => Play(75, players: 1, bots: 3, acts:
            [new(20, ActKind.Join, 1), new(20, ActKind.Join, 2), new(20.5, ActKind.Stall, 1, 1),
                new(20.9 + .15 * n, ActKind.LeaveToMenu, Host)])),

        new("next-arena", 12, static n => Play(90, players: 2, room: RoomKind.QuickPlay, acts:
            [new(15, ActKind.EndRound, Host), new(20, ActKind.EndIntermission, Host), new(30, ActKind.EndRound, Host),
                new(43 + .25 * n, ActKind.Join, 2), new(43.7 + .25 * n, ActKind.Stall, 2, .5)])),

        new("death-while-joining", 12, static n => Play(50, players: 4, mode: Survival, acts:
            [new(20, ActKind.Join, 4), new(20.5 + .1 * n, ActKind.Die, 1), new(20.6 + .1 * n, ActKind.Die, 2)])),

        new("second-leaves", 4, static n => Play(50, players: 4, bots: 3, acts: new Act(20 + n, ActKind.LeaveToMenu, 1))),

        new("join-as-round-begins", 12, static n => Play(50, players: 2, acts:
            [new(18, ActKind.EndRound, Host), new(25 - .3 - .05 * n, ActKind.Join, 2), new(25, ActKind.EndIntermission, Host)])),

        new("interrupted-death", 12, static n => Play(50, players: 3, acts:
            [new(20, ActKind.Die, 1), new(20.5 + .25 * n, ActKind.Interrupt, 1, 3 + .15 * n)])),

        new("leave-with-host", 8, static n => Play(60, players: 4, bots: 4, acts:
            [new(25, ActKind.LeaveToMenu, 2), new(25.05 + .05 * n, ActKind.LeaveToMenu, Host)])),

        new("host-killed-in-pause", 6, static n => Play(75, players: 3, acts:
            [new(20, ActKind.EndRound, Host), new(21 + 2 * n, ActKind.Kill, Host), new(23 + 2 * n, ActKind.Join, 3)])),

        new("come-and-go", 2, static _ => Play(900, players: 2, bots: 3, acts:
            [.. Enumerable.Range(0, 28).SelectMany(static i => (Act[])
                [new(20 + 30 * i, ActKind.LeaveToMenu, 1), new(30 + 30 * i, ActKind.ReturnToRoom, 1)])])),

        new("opponents-leave", 4, static n => Play(75, players: 4, mode: Teams, acts:
            [new(20, ActKind.LeaveToMenu, n % 2), new(21, ActKind.LeaveToMenu, 2 + n / 2), new(27, ActKind.EndRound, Host)])),
    ];

    /// <param name="players">So many join at once.</param>
    static Scenario Play(double seconds, int players, int bots = 0, string mode = "DeathMatch", RoomKind room = RoomKind.Online,
        params Act[] acts)
    {
        Act[] all = [.. Enumerable.Range(0, players).Select(static i => new Act(.5 * i, ActKind.Join, i)), .. acts,
            new(seconds, ActKind.Compare)];
        int devices = all.Max(static act => act.Device) + 1;
        return new(1, [.. Enumerable.Repeat(new SimulatedPlayer(30, new(.04, .02)), devices)], all)
        {
            Mode = mode, Arena = "RuinKorrid", Room = room, Bots = bots, Seconds = seconds,
        };
    }
}
