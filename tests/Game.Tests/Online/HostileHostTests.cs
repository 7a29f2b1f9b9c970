using Engine;
using Game.Match;
using Game.Online;
using Game.Weapons.Scenery;
using Network;
using MatchPhase = Game.Modes.MatchPhase;

namespace Tests;

/// <summary>A modified host sends extreme values of each message that only the host may send. The others continue their match.</summary>
public sealed class HostileHostTests() : MultiDeviceTest(new(4, loss: 0, latency: .02))
{
    const int RoundSeconds = 60;

    void Enter(string mode) => Join(mode, "RuinKorrid", roundSeconds: RoundSeconds, settles: 1);

    static void SendState(MatchPhase phase, int round, int milliseconds) =>
        Send(GameManager.Instance!, "SendMatchState", (byte)phase, round, -1, milliseconds);

    static int Round => GameManager.Instance!.State.Round;
    static string Everything => string.Join(',', Enumerable.Range(0, 60));

    static readonly Dictionary<string, Action> attacks = new()
    {
        ["freeze time without end"] = static () => SendState(MatchPhase.FreezeTime, Round, int.MaxValue),
        ["next round at once"] = static () => SendState(MatchPhase.FreezeTime, Round + 1, 60_000),
        ["results without end"] = static () => SendState(MatchPhase.Intermission, Round, int.MaxValue),
        ["results at once"] = static () => SendState(MatchPhase.Intermission, Round, 0),
        ["no match"] = static () => SendState(MatchPhase.Waiting, Round + 1, int.MaxValue),
        ["last round"] = static () => SendState(MatchPhase.Intermission, 9999, 16_000),
        ["no state"] = static () => Send(GameManager.Instance!, "SendTeamPoints", int.MaxValue, int.MaxValue, int.MaxValue),
        ["one team"] = static () => GameManager.Instance!.Players.ForEach(static player => player.PlayerId.TeamId = 1),
        ["used crates"] = static () => Send(GameManager.Instance!, "SendUsedCrates", int.MaxValue, Everything),
        ["used barrels"] = static () => Send(GameManager.Instance!, "SendUsedBarrels", int.MaxValue, Everything),
    };

    public static IEnumerable<object[]> Rows =>
        from name in attacks.Keys from people in (int[])[2, 4] from mode in (string[])["TeamdeathMatch", "SurvivalMatch"]
        select (object[])[name, people, mode];

    /// <summary>The attacker is host whenever it can. Between two, nobody can replace it.</summary>
    [Theory, MemberData(nameof(Rows))]
    public void A_match_of_strangers_goes_on(string attack, int people, string mode)
    {
        for (int i = 0; i < people; i++) Enter(mode);
        // The attacker's own game sends nothing else.
        Do(worlds[0], static () => GameManager.Instance!.Enabled = false);
        var (playing, rounds) = (new float[people], new HashSet<int>());
        for (float time = 0; time < 240; time += .5f)
        {
            Do(worlds[0], attacks[attack]);
            Play(.5f);
            for (int i = 1; i < people; i++) if (In(worlds[i], CanFight)) playing[i] += .5f;
            rounds.Add(In(worlds[1], static () => Round));
        }
        if (people == 2) return;
        Enter(mode);
        float waited = 0;
        for (; waited < 20 && In(worlds[^2], static () => Round) != In(worlds[^1], static () => Round); waited += .5f)
        {
            Do(worlds[0], attacks[attack]);
            Play(.5f);
        }
        Assert.InRange(waited, 0, 10);
        Assert.All(playing[1..], static seconds => Assert.InRange(seconds, 90, 240));
        Assert.InRange(rounds.Count, 2, mode == "SurvivalMatch" ? 10 : 5);
        Assert.All(worlds[1..], static world => Assert.Equal(0, In(world, static () => World.Current.Log.ErrorCount)));
    }

    /// <summary>Two attackers against two others: no other host keeps its turn, and the attackers end every round in theirs.</summary>
    [Fact]
    public void Two_attackers_can_not_end_every_round()
    {
        for (int i = 0; i < 4; i++) Enter("TeamdeathMatch");
        foreach (var world in worlds[2..]) Do(world, static () => GameManager.Instance!.Enabled = false);
        float playing = 0;
        for (float time = 0; time < 240; time += .25f)
        {
            foreach (var world in worlds[2..])
                Do(world, static () =>
                {
                    var room = Connection.Instance!;
                    if (room.IsHost) SendState(MatchPhase.Intermission, Round, 16_000); else room.Link.ReplaceHost();
                });
            Play(.25f);
            if (In(worlds[0], CanFight)) playing += .25f;
        }
        Assert.InRange(playing, 100, 240);
    }

    static bool CanFight() => Me.Life.CanUseWeapons && GameManager.Instance!.Players.Exists(Me.IsOpponentOf)
        && BarrelManager.Instance!.Barrels.Any(static barrel => !barrel.HasExploded)
        && Game.Arena.CrateManager.Instance!.Crates.Any(static crate => crate.Object.Active);
}
