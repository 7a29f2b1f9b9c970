using System.Collections.Concurrent;
using System.Numerics;
using Engine;
using Engine.Physics;
using Game;
using Game.Bots;
using Game.Core;
using Game.Match;
using Game.Modes;
using Game.Online;
using Game.Player.Movement;
using Simulation;

namespace Benchmarks;

/// <summary>
/// Who wins duels of equal people on two devices: host or guest, over a good or a poor connection, at a high or a low frame rate. Run it
/// after changing how players are synchronised. Nobody should win much more often. Only at 30 frames a second, people see and react a
/// little later.
/// </summary>
static class FairnessBench
{
    const int Repeated = 3, DuelsPerMatch = 25, Threads = 2;
    const float TimeLimit = 15, SettleSeconds = 1, PrepareSeconds = 1, Pause = .5f;

    static readonly ConnectionQuality good = new(.015, 0), poor = new(.06, .05);
    static readonly int[] weapons = [WeaponIds.StartingPrimary, 5, 17];
    static readonly float[] distances = [10, 30];
    static readonly Vector3 platform = new(0, 150, 0);

    /// <summary>Computer of one of the two people.</summary>
    /// <param name="IsHost">Null to be the host in half of the matches.</param>
    sealed record Computer(string Name, ConnectionQuality Connection, float FramesPerSecond = 60, bool? IsHost = null);

    static readonly (Computer One, Computer Other, bool IsLocal)[] comparisons =
    [
        (new("LAN host", default, IsHost: true), new("guest", new(.001, 0)), true),
        (new("LAN host", default, IsHost: true), new("guest, poor connection", poor), true),
        (new("online host", good, IsHost: true), new("guest", good), false),
        (new("good connection", good), new("poor connection", poor), false),
        (new("144 frames/s", good, 144), new("60 frames/s", good), false),
        (new("60 frames/s", good), new("30 frames/s", good, 30), false),
    ];

    public static void Run()
    {
        Console.WriteLine($"Duels won by each in %, in total and with the weapons {string.Join(", ", weapons)} at "
            + $"{string.Join(" and ", distances)} units. The rest are draws.");
        foreach (var (one, other, isLocal) in comparisons)
        {
            var results = new ConcurrentBag<(int Weapon, float Distance, int Winner)>();
            Parallel.For(0, 2 * weapons.Length * Repeated, new() { MaxDegreeOfParallelism = Threads }, i =>
            {
                int weapon = weapons[i / 2 % weapons.Length];
                var match = new Match(one, other, one.IsHost ?? i % 2 == 0, isLocal, weapon, seed: i);
                foreach (float distance in distances)
                    for (int duel = 0; duel < DuelsPerMatch; duel++) results.Add((weapon, distance, match.Fight(distance)));
            });
            Console.WriteLine($"{$"{one.Name} : {other.Name}",-36}{Share(results),-10}{string.Concat(from weapon in weapons
                from distance in distances select $"{Share(results.Where(r => r.Weapon == weapon && r.Distance == distance)),-8}")}");
        }
    }

    static string Share(IEnumerable<(int, float, int Winner)> results)
    {
        int[] winners = [.. results.Select(static r => r.Winner)];
        return $"{100f * winners.Count(static w => w > 0) / winners.Length:0}:{100f * winners.Count(static w => w < 0) / winners.Length:0}";
    }

    /// <summary>Two devices, whose players fight one duel after another on a platform high above the arena.</summary>
    sealed class Match
    {
        readonly SimulatedNetwork network;
        readonly Device one, other;

        public Match(Computer first, Computer second, bool isFirstHost, bool isLocal, int weapon, int seed)
        {
            network = new(seed, loss: 0, latency: 0) { IsLocal = isLocal };
            var host = new Device(isFirstHost ? first : second, network, seed * 2 + 1, weapon);
            Play(1, host);
            var guest = new Device(isFirstHost ? second : first, network, seed * 2 + 2, weapon);
            Play(10, host, guest);
            (one, other) = isFirstHost ? (host, guest) : (guest, host);
            one.AddPlayer();
            other.AddPlayer();
            Play(9, one, other);                                   // until their weapons work
        }

        /// <summary>Returns 1 if the first one wins, -1 if the other one does, and 0 for a draw.</summary>
        public int Fight(float distance)
        {
            Vector3 here = platform + new Vector3(0, .1f, 0), there = here + new Vector3(0, 0, distance);
            one.Prepare(here, there);
            other.Prepare(there, here);
            Play(PrepareSeconds, one, other);
            one.Begin(distance);
            other.Begin(distance);
            for (double end = network.Now + TimeLimit; one.IsAlive && other.IsAlive && network.Now < end;) Play(Pause / 10, one, other);
            Play(SettleSeconds, one, other);                       // hits that are still on their way count, too
            int winner = (one.IsAlive ? 1 : 0) - (other.IsAlive ? 1 : 0);
            one.Rest();
            other.Rest();
            Play(Pause, one, other);
            return winner;
        }

        /// <summary>Runs each device at its own frame rate.</summary>
        void Play(float seconds, params ReadOnlySpan<Device> devices)
        {
            for (double end = network.Now + seconds; ;)
            {
                var next = devices[0];
                foreach (var device in devices) if (device.NextFrame < next.NextFrame) next = device;
                network.Step(Math.Max(0, Math.Min(next.NextFrame, end) - network.Now));
                if (next.NextFrame > end) return;
                next.Step();
            }
        }
    }

    sealed class Device
    {
        readonly World world = new();
        readonly float frame;
        readonly int weapon, seed;
        Duelist person = null!;
        bool isFighting;

        public Device(Computer computer, SimulatedNetwork network, int seed, int weapon)
        {
            (frame, NextFrame, this.seed, this.weapon) = (1 / computer.FramesPerSecond, network.Now, seed, weapon);
            world.Random = new Random(seed);
            world.Drawing.HasRenderer = false;
            using var visit = world.Enter();
            GameRoot.Build(world);
            GameValues.ApplyFile(new("duels", """{ "shieldTimer": 0 }"""));
            (MatchSettings.Current.Mode, MatchSettings.Current.RoundSeconds) = (GameMode.Of("DeathMatch")!, 3600);
            world.Add(new SceneObject("connection") { Persistent = true }).Attach(new Connection(network.Join(computer.Connection)));
            world.LoadScene("RuinKorrid");
        }

        public double NextFrame { get; private set; }
        public bool IsAlive => person.Player.IsAlive();

        public void AddPlayer()
        {
            using var visit = world.Enter();
            var ground = world.Add(new SceneObject("platform") { LocalPosition = platform - Vector3.UnitY / 2 });
            ground.Attach(new BoxCollider(new(120, 1, 160)));
            foreach (var spawn in GameManager.Instance!.Plan.FreeSpawns)
                foreach (float distance in (float[])[0, .. distances])
                    MovementValidator.Shortcuts.Add((spawn, platform + new Vector3(0, 0, distance)));
            var player = Connection.Instance!.AddPlayer(new(2, 2), () => (weapon, WeaponIds.StartingSecondary), "Person",
                automatedBy: BotSkill.Average);
            player.Find<BotBrain>()!.Enabled = false;
            person = new(player, new(seed));
        }

        public void Prepare(Vector3 at, Vector3 opponent)
        {
            using var visit = world.Enter();
            person.Take(weapon, at, opponent);
        }

        public void Begin(float distance)
        {
            using var visit = world.Enter();
            person.Begin(throughSight: distance > 10);
            isFighting = true;
        }

        public void Rest() => isFighting = false;

        public void Step()
        {
            using var visit = world.Enter();
            if (isFighting && IsAlive && GameManager.Instance!.Players.Find(p => p != person.Player && p.IsAlive()) is { } opponent)
                person.Act(opponent, frame);
            else if (person is not null) person.Player.PlayerController.Input = default;
            world.Step(frame);
            NextFrame += frame;
        }
    }
}
