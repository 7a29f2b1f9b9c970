/*
 * Plays each mode over a good and a bad line and checks that eight games end with the same story.
 * Run first times an offline match as a yardstick, then calls Play for each pair of line and mode.
 * Play creates the devices, steps them in turn on one thread in real time, lets them rest and
 * compares what they recorded and what state they ended in. Each device has its own world, which
 * must be entered before its managers are used from outside a step.
 */
using System.Diagnostics;
using System.Net;
using Engine;
using Game;
using Game.Campaign;
using Game.Campaign.Bots;
using Game.Core;
using Game.Match;
using Game.Menu;
using Game.Online;
using Network;

namespace Benchmarks;

/// <summary>
/// Eight games in one process play whole matches over real sockets and a bad line, in all modes. At the end all must tell the same of
/// them. One of eight frames is looked at closely: what it costs, and what garbage it makes.
/// </summary>
static class NetworkBench
{
    const int Devices = 8, RoundSeconds = 40;
    const float Frame = 1 / 60f;

    sealed class Device
    {
        /// <summary>
        /// Without a host the device opens the room itself, otherwise it joins the one at that
        /// address.
        /// </summary>
        public Device(int number, IPEndPoint? host, GameMode mode)
        {
            // The device number is the seed, so each device draws its own random numbers, the same
            // in every run.
            World = new World { Random = new Random(number) };
            World.Log.Sink = (level, text) => { if (level == "error") Console.WriteLine($"device {number}: {text}"); };
            using var visit = World.Enter();
            // Comes before the lines below, which use the managers through Instance without a
            // check for null.
            GameRoot.Build(World);
            DataManager.Instance!.Gamedata.PlayerName = $"Player {number}";
            PlayerSpawner.LocalPlayerPlaysItself = true;
            GameModeManager.Instance!.GameMode = mode;
            (GameManager.Settings.KorridName, GameManager.Settings.NoOfBots, GameManager.Settings.RoundSeconds) = ("RuinKorrid", 0, RoundSeconds);
            World.LoadScene(MenuScene.Name);
            // Port 0 lets the system pick a free port. The others learn it from the host's
            // Lobby.Address.
            Lobby = host is null ? LobbyManager.Host(new(IPAddress.Loopback, 0)) : LobbyManager.Join(new RoomClient(host, LobbyManager.OnlyRoom));
        }

        public World World { get; }
        public LobbyManager Lobby { get; }
        public List<string> Told { get; } = [];
        bool listens;

        /// <summary>
        /// Called before every frame, since it isn't known when the match will exist. Until then it
        /// returns and tries again. The flag keeps the handlers from being added twice, which would
        /// record each event twice.
        /// </summary>
        public void Listen()
        {
            using var visit = World.Enter();
            if (listens || GameManager.Instance is not { } match) return;
            listens = true;
            match.WinMission += _ => Told.Add($"round {match.RoundsPlayed} won by {match.Winner}");
            // A death without a killer is written with -1, as in "3 by -1 with ...".
            Game.Player.PlayerManager.OnePlayerDied += d => Told.Add($"{d.Victim.PlayerId.Id} by {(d.Killer is { } k ? k.PlayerId.Id : -1)} with {d.WeaponUsed}{(d.IsHeadShot ? ", head" : "")}");
        }

        /// <summary>
        /// Stops all players so that the last changes can reach every device before the comparison.
        /// Does nothing without a match.
        /// </summary>
        public void Rest()
        {
            using var visit = World.Enter();
            foreach (var player in GameManager.Instance?.Players.ToArray() ?? [])
            {
                // The brain goes first, so that it can't set a new wish after the old one is
                // cleared.
                if (player.Find<BotBrain>() is { } brain) brain.Enabled = false;
                player.PlayerController.Wish = default;
            }
        }

        /// <summary>
        /// Describes the final state as text, so that two devices agree if their strings are equal.
        /// Sorting by player number makes the order of the list irrelevant. A device that lost its
        /// match returns its ending instead and so differs from those still playing.
        /// </summary>
        public string Facts()
        {
            using var visit = World.Enter();
            if (GameManager.Instance is null) return $"out of the match: {LobbyManager.LastEnding}";
            return string.Join("\n", GameManager.Instance!.Players.OrderBy(p => p.PlayerId.Id).Select(p =>
                $"{p.PlayerId.UniqueId}, team {p.PlayerId.TeamId}, {p.PlayerMissionProgress.NoOfKills} kills, {p.PlayerMissionProgress.NoOfDeaths} deaths, "
                + $"{p.PlayerMissionProgress.NoOfHeadShots} by the head, weapon {p.WeaponManager.CurrentWeaponId}, alive {p.IsAlive()}"));
        }
    }

    public static void Run()
    {
        var (offline, alone) = (new Timing("a frame of eight players offline, to compare"), Matches.Begin(seed: 1));
        // The first 900 frames, 15 s of play, are not measured. The next 3600 are one minute.
        for (int i = 0; i < 900; i++) alone.Step(Frame);
        for (int i = 0; i < 3600; i++) offline.Time(() => alone.Step(Frame));
        offline.Print();
        foreach (var line in (LineFaults?[])[null, new(5, 2, 100)])
            foreach (var mode in ModeRules.All.Select(static m => m.Mode))
                Play(mode, line);
    }

    static void Play(GameMode mode, LineFaults? line)
    {
        // Static, so it is set before the devices of this match connect. Null also clears the
        // faults of the match before.
        RoomClient.Line = line;
        var devices = new List<Device> { new(1, null, mode) };
        for (; devices[0].Lobby.Room.Me == 0; Thread.Sleep(5)) devices[0].World.Step(Frame);      // nobody gets in before the host
        for (int i = 2; i <= Devices; i++) devices.Add(new(i, devices[0].Lobby.Address, mode));
        // The clock starts after the setup, together with frame 0, so there are no frames to catch
        // up on.
        var (cost, clock) = (new Timing("a client's frame"), Stopwatch.StartNew());
        int frame = 0;

        // Steps all devices until the condition holds or the time is over. Only without a
        // condition is the last device's frame timed.
        void Go(double seconds, Func<bool>? until = null)
        {
            for (double end = clock.Elapsed.TotalSeconds + seconds; clock.Elapsed.TotalSeconds < end && until?.Invoke() != true; frame++)
            {
                while (clock.Elapsed.TotalSeconds < frame * Frame) Thread.Sleep(1);
                foreach (var device in devices)
                {
                    device.Listen();
                    if (device == devices[^1] && until is null) cost.Time(() => device.World.Step(Frame)); else device.World.Step(Frame);
                }
            }
        }

        Go(10, () => devices[0].Lobby.Room.Members.Count == Devices);
        using (devices[0].World.Enter()) devices[0].Lobby.StartMatch();
        Go(20, () => devices.All(d => { using var visit = d.World.Enter(); return GameManager.Instance is { IsFrozen: false }; }));
        Go(RoundSeconds * 2 + 20);
        foreach (var device in devices) device.Rest();
        // A condition that is never true gives the full 6 s but keeps these idle frames out of the
        // timing.
        Go(6, () => false);
        string facts = devices[0].Facts();
        // The first device is the reference. Events may arrive in another order, so they are
        // sorted first, but a missing or doubled one still counts as a difference.
        int differ = devices.Count(d => d.Facts() != facts), told = devices.Count(d => !d.Told.Order().SequenceEqual(devices[0].Told.Order()));
        var traffic = ((RoomClient)devices[^1].Lobby.Connection.Link).Traffic;
        // The whole time since the clock started, with waiting and rest, so the rates below are
        // averages over all of it.
        double time = clock.Elapsed.TotalSeconds;
        Console.WriteLine($"{mode}, {(line is { } l ? $"{l.Lost} % lost, {l.Doubled} % doubled, {l.Delay} ms" : "a good line")}: "
            + $"{devices[0].Told.Count(t => t.StartsWith("round"))} rounds, {devices[0].Told.Count(t => t.Contains(" by "))} events; "
            + $"{differ} of {Devices} devices end with other facts, {told} were told of other deaths or winners");
        cost.Print();
        Console.WriteLine($"   up {traffic.BytesSent / time / 1000:0.0} KB/s in {traffic.DatagramsSent / time:0}, "
            + $"down {traffic.BytesReceived / time / 1000:0.0} KB/s in {traffic.DatagramsReceived / time:0} datagrams a second");
        // Shows one differing device as an example, below the facts of the first.
        if (differ > 0) foreach (var d in devices.Where(d => d.Facts() != facts).Take(1)) Console.WriteLine($"{facts}\n--\n{d.Facts()}");
        foreach (var device in devices)
        {
            using (device.World.Enter()) device.Lobby.Leave();
            device.World.Step(Frame);
        }
    }
}
