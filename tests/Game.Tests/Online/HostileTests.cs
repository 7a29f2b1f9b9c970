using System.Numerics;
using Engine;
using Engine.Input;
using Game.Arena;
using Game.Bots;
using Game.Core;
using Game.Match;
using Game.Modes;
using Game.Online;
using Game.Weapons;
using Game.Weapons.Explosives;
using Network;

namespace Tests;

/// <summary>A modified client in a match with honest ones.</summary>
public sealed class HostileTests() : MultiDeviceTest(new(4, loss: 0, latency: .02))
{
    static string Facts(World world) => In(world, static () => string.Join(", ", GameManager.Instance!.Players
        .OrderBy(static p => p.PlayerId.Id).Select(static p => $"{p.PlayerId.NameWithId} {p.Score.Kills} {p.Score.Deaths}")));

    [Fact]
    public void Damage_above_the_fire_rate_is_rejected()
    {
        Join();
        Join();
        int victim = In(worlds[0], static () => Me.PlayerId.Id);
        In(worlds[1], () =>
        {
            for (int i = 0; i < 60; i++) Me.Find<ShotSync>()!.Send(default, 0, [new ShotHit(victim, i % 2 == 0 ? 255 : 1).Packed]);
            return 0;
        });
        Play(.5f);
        Assert.Equal((true, true), In(worlds[0], static () => (Me.IsAlive(), Connection.Instance!.RejectedCount >= 55)));
    }

    /// <summary>The killer's device counts kills by weapon, and shows the best one.</summary>
    [Fact]
    public void Victims_can_not_make_up_the_weapon_of_their_killer()
    {
        Join();
        Join();
        In(worlds[1], static () =>
        {
            Me.PlayerHealth.TakeDamage(new(9999, 255, 1_234_567_890, GameManager.Instance!.Players.Single(static p => !p.IsOwned)));
            return 0;
        });
        Play(1);
        Assert.Equal((1, -1), In(worlds[0], static () =>
            (Me.Score.Kills, GameManager.Instance!.Players.Single(static p => !p.IsOwned).PlayerHealth.LastHit.WeaponId)));
    }

    static readonly Dictionary<string, Action> guestAttacks = new()
    {
        ["other names"] = static () => Me.PlayerId.PlayerName = "Uninstall",
        ["medals of another round"] = static () => Send(Me.Medals, "SendMedals", int.MaxValue, new int[Medal.All.Length]),
        ["smoke without end"] = static () => Send(Me.WeaponManager.Projectiles, "SendCloud",
            new ProjectileId((byte)WeaponIds.SmokeGrenade, 200), new Vector3(0, 1, 0), -1, int.MinValue),
    };

    public static IEnumerable<object[]> GuestAttacks => guestAttacks.Keys.Select(static name => (object[])[name]);

    /// <summary>The attacker sends extreme values as soon as it has joined. Somebody else joins later.</summary>
    [Theory, MemberData(nameof(GuestAttacks))]
    public void Guests_can_not_change_what_others_see(string attack)
    {
        Join();
        Join();
        Do(worlds[0], static () => Me.PlayerHealth.TakeDamage(new(9999, 0, 4, GameManager.Instance!.Players[1])));
        Join(settles: 1);
        string before = Facts(worlds[0]);
        Do(worlds[2], guestAttacks[attack]);
        Play(1);
        Join();
        Play(5);
        Assert.StartsWith(before, Facts(worlds[0]));
        Assert.Equal("0 1 1 0 0 0 0 0", In(worlds[3], static () => string.Join(' ', GameManager.Instance!.Players
            .OrderBy(static p => p.PlayerId.Id).Select(static p => $"{p.Score.Kills} {p.Score.Deaths}"))));
        Assert.All(worlds, static world => Assert.False(In(world, static () => SmokeCloud.IsBetween(new(-9, 1, 0), new(9, 1, 0)))));
    }

    [Fact]
    public void Grenades_are_limited_per_round()
    {
        Join();
        Join();
        for (int i = 0; i < 60; i++)
        {
            Do(worlds[1], static () => Me.WeaponManager.ThrowController.Throw(WeaponIds.SmokeGrenade));
            Play(1.1f);
        }
        Assert.Equal(60 - GameValues.MaxSmokeGrenades - 20, In(worlds[0], static () => Connection.Instance!.RejectedCount));
    }

    /// <summary>Otherwise, everybody else would wait until the time is up.</summary>
    [Fact]
    public void The_last_one_alive_can_not_keep_others_waiting()
    {
        Join("SurvivalMatch", settles: 1);
        Join("SurvivalMatch");
        Do(worlds[0], static () => Me.PlayerHealth.Kill());
        int seconds = 0;
        for (; seconds < 200 && In(worlds[0], static () => !GameManager.Instance!.IsBetweenRounds); seconds++) Play(1);
        Assert.InRange(seconds, 59, 63);
        Play(.1f);
        Assert.True(In(worlds[1], static () => GameManager.Instance!.IsBetweenRounds));
    }

    /// <summary>One that joins later doesn't know when the others died. As the next host, it would end the round at once.</summary>
    [Fact]
    public void All_devices_show_how_long_the_last_one_alive_has()
    {
        Join("SurvivalMatch", settles: 1);
        Join("SurvivalMatch");
        Play(70);
        Do(worlds[0], static () => Me.PlayerHealth.Kill());
        Join("SurvivalMatch", settles: 5);
        Assert.All(worlds, static world => Assert.InRange(In(world, static () => GameManager.Instance!.SecondsOnClock), 54, 56));
    }

    /// <summary>After a round many players leave at once, and the host adds bots for them.</summary>
    [Fact]
    public void Honest_hosts_may_add_bots_whenever_players_leave()
    {
        Join();
        Join();
        for (int wave = 0; wave < 3; wave++)
        {
            var bots = In(worlds[0], static () => Enumerable.Range(2, 6).Select(static seat =>
                Connection.Instance!.AddPlayer(new(1, 1), static () => (4, 22), "Bot", BotSkill.Of(seat), seat: seat)).ToList());
            Play(1);
            Assert.Equal((8, 8), (In(worlds[0], Count), In(worlds[1], Count)));
            In(worlds[0], () => { bots.ForEach(Connection.Instance!.RemoveBot); return 0; });
            Play(1);
        }
        static int Count() => GameManager.Instance!.Players.Count;
    }

    [Fact]
    public void Kills_by_dead_players_are_rejected()
    {
        Join();
        Join();
        int victim = In(worlds[0], static () => Me.PlayerId.Id);
        In(worlds[0], static () =>
        {
            var ghost = GameManager.Instance!.Players.Single(static p => !p.IsOwned);
            ghost.FairPlay.AllowsDeath();
            ghost.Life.Die(false, null);                          // their own device doesn't know about it
            return 0;
        });
        for (int i = 0; i < 40; i++)
        {
            In(worlds[1], () =>
            {
                Me.Find<ShotSync>()!.Send(default, 0, [new ShotHit(victim, 1).Packed]);
                return 0;
            });
            Play(.25f);
        }
        Assert.Equal((true, true), In(worlds[0], static () => (Me.IsAlive(), Connection.Instance!.RejectedCount > 30)));
    }

    /// <summary>Position of the second device's player on the first device, and the messages that it rejected.</summary>
    (Vector3 Place, int Rejected) Shown() => In(worlds[0], static () =>
        (GameManager.Instance!.Players.Single(static p => !p.IsOwned).Object.Position, Connection.Instance!.RejectedCount));

    void Put(Vector3 place) => In(worlds[1], () =>
    {
        Me.Mover.Teleport(place);
        return 0;
    });

    [Fact]
    public void Teleporting_players_stay_in_place_until_they_could_have_walked_there()
    {
        Join();
        Join();
        Put(new(-40, .05f, 0));
        Play(10);
        var before = Shown();
        Assert.InRange(before.Place.X, -41, -39);
        for (int i = 0; i < 10; i++)                              // back and forth: never there long enough to be accepted
        {
            Put(new(i % 2 == 0 ? 40 : -40, .05f, 0));
            Play(.5f);
            Assert.InRange(Shown().Place.X, -41, -39);
        }
        Assert.InRange(Shown().Rejected - before.Rejected, 40, 60);
        Put(new(40, .05f, 0));
        Play(7);
        Assert.InRange(Shown().Place.X, 39, 41);
    }

    /// <summary>Respawns are accepted only at spawn points, after a death or at the start of a round.</summary>
    [Fact]
    public void Fake_respawns_do_not_allow_teleporting()
    {
        Join();
        Join();
        Play(2);
        var spawns = In(worlds[0], static () => GameManager.Instance!.Plan.FreeSpawns);
        int elsewhere = 0, atSpawns = 0;
        for (int i = 0; i < 20; i++)
        {
            var from = Shown().Place;
            var place = spawns.MaxBy(spawn => Vector3.Distance(spawn, from)) + new Vector3(0, .05f, 0);
            if (i % 2 == 0) place = Vector3.Lerp(place, default, .4f);
            In(worlds[1], () =>
            {
                Me.Life.Teleport(place);
                return 0;
            });
            Play(.2f);
            if (Vector3.Distance(Shown().Place, place) > 3) continue;
            if (i % 2 == 0) elsewhere++; else atSpawns++;
        }
        Assert.Equal(0, elsewhere);
        Assert.InRange(atSpawns, 0, 2);
    }

    [Fact]
    public void Teleports_by_the_arena_are_accepted()
    {
        Join(arena: "RuinKorrid");
        Join(arena: "RuinKorrid");
        var passage = In(worlds[1], static () => World.Current.Find("RuinKorrid scenery")!.FindInChildren<TowerPassage>()!.Object);
        var door = passage.Position - new Vector3(0, .9f, 0);
        Put(door - Vector3.Normalize(door with { Y = 0 }) * 2.5f);
        Play(10);
        var (before, refused) = Shown();
        In(worlds[1], () =>
        {
            Me.PlayerRotation.LookTowards(-passage.Forward);
            World.Current.Input.Feed(InputEvent.Down(Key.W));
            return 0;
        });
        Put(door);
        Play(1.1f);
        Assert.Equal(before.Y + 8, Shown().Place.Y, .4f);
        Assert.Equal(refused, Shown().Rejected);
    }

    [Fact]
    public void A_host_cannot_fake_its_score()
    {
        for (int i = 0; i < 3; i++) Join();
        int best = In(worlds[1], static () => Me.PlayerId.Id);
        for (int kills = 0; kills < 4; kills++)
        {
            In(worlds[2], () =>
            {
                Me.PlayerHealth.TakeDamage(new(999, 0, 4, GameManager.Instance!.FindPlayer(best)));
                return 0;
            });
            Play(5);
            In(worlds[2], static () =>
            {
                Me.Life.Respawn();
                return 0;
            });
        }
        In(worlds[0], static () =>
        {
            GameManager.Instance!.Scoreboard.RaiseScore(Me.PlayerId.Id, new(50, 0, 0));
            Me.Find<ScoreSync>()!.Send();
            return 0;
        });
        EndPhase(worlds);
        Play(1);
        Assert.All(worlds[1..], w => Assert.Equal((best, 4), In(w, () =>
            (GameManager.Instance!.Winner, GameManager.Instance.Players.Max(static p => p.Score.Kills)))));
    }

    [Fact]
    public void Only_the_host_adds_bots_and_others_have_one_player()
    {
        Join();
        Join();
        In(worlds[1], static () =>
        {
            for (int seat = 2; seat < 5; seat++)
                Connection.Instance!.AddPlayer(new(1, 1), static () => (4, 22), "Bot", BotSkill.Of(seat), seat: seat);
            return Connection.Instance!.AddPlayer(new(1, 1), static () => (4, 22), "Double");
        });
        Play(1);
        Assert.Equal(2, In(worlds[0], static () => GameManager.Instance!.Players.Count));
    }

    [Fact]
    public void Players_on_a_seat_that_does_not_exist_are_rejected()
    {
        const int seat = RoomMembership.MaxPlayers;
        Join();
        Watch();
        Do(worlds[1], static () => Connection.Instance!.AddPlayer(new(1, 1), static () => (4, 22), "Person", seat: seat));
        Play(1);
        Assert.Equal((1, 0), In(worlds[0], static () => (GameManager.Instance!.Players.Count, World.Current.Log.ErrorCount)));
    }

    const int RoundSeconds = 60;

    /// <summary>Four players in two teams.</summary>
    void PlayInTeams()
    {
        for (int i = 0; i < 4; i++) Join("TeamdeathMatch", roundSeconds: RoundSeconds, settles: 0);
        Play(2);
    }

    static int RoundsPlayed => GameManager.Instance!.RoundsPlayed;

    /// <summary>Lets the first device act while it is host, until the others have finished a round. Returns the seconds.</summary>
    float PlayRoundAgainst(Action<GameManager> host)
    {
        float seconds = 0;
        for (int before = In(worlds[1], static () => RoundsPlayed); In(worlds[1], static () => RoundsPlayed) == before; seconds += .25f)
        {
            Do(worlds[0], () => { if (GameManager.Instance!.IsHost) host(GameManager.Instance); });
            Play(.25f);
            Assert.InRange(seconds, 0, 2 * RoundSeconds);
        }
        Assert.All(worlds[1..], w => Assert.Equal((In(worlds[1], static () => RoundsPlayed), false),
            In(w, static () => (RoundsPlayed, Connection.Instance!.Room.Host == Connection.Instance.Room.Members[0].Id))));
        return seconds;
    }

    /// <summary>The others replace the host, and their round ends on time, or little later.</summary>
    [Theory]
    [InlineData("ends", 0), InlineData("moves the clock to the end", 0), InlineData("prolongs", 17)]
    public void A_host_cannot_decide_how_long_a_round_lasts(string attack, float late)
    {
        PlayInTeams();
        float left = In(worlds[1], static () => GameManager.Instance!.Clock.Left);
        float seconds = PlayRoundAgainst(match =>
        {
            if (attack != "ends") match.Clock.Begin(attack == "prolongs" ? RoundSeconds : 0);
            else if (match.IsBetweenRounds) match.BeginNextRound();
            else match.EndRound();
        });
        Assert.InRange(seconds, left - 9, left + late + 1);
    }

    [Fact]
    public void A_host_cannot_end_a_round_by_moving_everybody_into_one_team()
    {
        PlayInTeams();
        EndPhase(worlds);
        Play(1);
        float seconds = PlayRoundAgainst(static match =>
        {
            if (match.SecondsPlayed > 6) match.EndRound();
            if (!match.IsBetweenRounds) return;
            MatchSettings.Current.Mode = new Deathmatch();         // doesn't even out the teams
            match.Players.ForEach(static player => player.PlayerId.TeamId = 1);
        });
        Assert.All(worlds[1..], static w => Assert.Equal(2, In(w, static () => GameManager.Instance!.Players.Count(static player =>
            player.PlayerId.TeamId == 1))));
        Assert.InRange(seconds, GameBalance.IntermissionSeconds + RoundSeconds - 9, GameBalance.IntermissionSeconds + RoundSeconds + 1);
    }

    [Fact]
    public void A_host_cannot_play_alone_against_everybody()
    {
        PlayInTeams();
        Join("TeamdeathMatch", settles: 0);
        EndPhase(worlds);
        Play(2);
        Do(worlds[0], static () =>
        {
            MatchSettings.Current.Mode = new Deathmatch();         // doesn't even out the teams
            GameManager.Instance!.Players.ForEach(static player => player.PlayerId.TeamId = player.IsOwned ? 1 : 2);
        });
        EndPhase(worlds);
        Play(2);
        Assert.All(worlds[1..], static w => Assert.InRange(In(w, static () => GameManager.Instance!.Players.Count(static player =>
            player.PlayerId.TeamId == 1)), 2, 3));
    }

    [Fact]
    public void Random_messages_of_a_member_do_not_disturb_the_match()
    {
        Join();
        Join();
        Join();
        var random = new Random(7);
        var link = In(worlds[2], static () => Connection.Instance!.Link);
        int mine = In(worlds[2], static () => Me.PlayerId.Id);
        string names = Facts(worlds[0]);
        byte[] message = new byte[60];
        for (int second = 0; second < 20; second++)
        {
            for (int i = 0; i < 900; i++)
            {
                var bytes = message.AsSpan(0, Header.Length + random.Next(30));
                random.NextBytes(bytes);
                // Mostly about its own player and with valid ids, because the room drops everything else.
                if (random.Next(4) > 0)
                    Header.Write(bytes, random.Next(3) == 0 ? MessageFlags.SentToLateJoiners : MessageFlags.None, mine,
                        random.Next(12) << 4 | random.Next(5));
                link.Send(bytes, random.Next(2) == 0);
            }
            Play(1);
        }
        Assert.All(worlds[..2], w => Assert.Equal((0, ""), In(w, () => (w.Log.ErrorCount, string.Join("\n", w.Log.Errors)))));
        Assert.Equal(Facts(worlds[0]), Facts(worlds[1]));
        Assert.All(worlds[..2], w => Assert.True(In(w, static () => Me.IsAlive() && float.IsFinite(Me.Object.Position.LengthSquared()))));
        Assert.StartsWith(names[..names.LastIndexOf(',')], Facts(worlds[0]));
    }
}
