using System.Numerics;
using Game.Modes;
using Network;

namespace Simulation;

/// <summary>A broken guarantee: its kind, when it was noticed first, and details for the timeline.</summary>
readonly record struct Fault(string Name, double At, string Details);

/// <summary>Plays one scenario and collects its faults. The same scenario always plays the same match.</summary>
sealed class SimulationRun
{
    const double Tick = .01, Quiet = 6, LongestQuiet = 16;
    const int TicksBetweenChecks = 25;

    readonly Scenario scenario;
    readonly SimulatedNetwork network;
    readonly Device[] devices;
    readonly Watch watch;
    readonly Timeline? timeline;
    readonly Queue<Act> acts;
    MatchView? view;
    double undisturbed, played;
    bool wasDisturbed;

    /// <summary>Undisturbed seconds for which everybody has been resting for a comparison; null when none is wanted.</summary>
    double? quiet;

    /// <param name="timeline">Gets everything that happens; null when nobody reads it.</param>
    public SimulationRun(Scenario scenario, Timeline? timeline = null)
    {
        (this.scenario, this.timeline) = (scenario, timeline);
        network = new(scenario.Seed, default, () => RoomOf(scenario)) { IsLocal = scenario.Room == RoomKind.Local };
        devices = [.. scenario.Players.Select((player, number) => new Device(number, player, network, scenario.Seed))];
        network.MessageDropped += (link, message) => Report("The room drops an honest player's message",
            $"{Array.Find(devices, device => device.Link == link)?.Name}: {message}");
        foreach (var device in devices) device.Faulted += (fault, details) => Report(fault, $"{device.Name}: {details}");
        watch = new(Report);
        acts = new(scenario.Acts);
    }

    /// <summary>Each kind once, in order.</summary>
    public List<Fault> Faults { get; } = [];

    /// <summary>Names of situations that have happened.</summary>
    public HashSet<string> Situations { get; } = [];

    /// <summary>Of everything that all devices have shown at every check.</summary>
    public ulong Fingerprint { get; private set; } = 14695981039346656037;

    /// <summary>Seconds that were played, added up over all devices.</summary>
    public double DeviceSeconds { get; private set; }
    public int ActsPlayed => scenario.Acts.Length - acts.Count;

    static Room RoomOf(Scenario scenario)
    {
        var room = new Room();
        var settings = new MatchSettings { ArenaName = scenario.Arena, BotCount = scenario.Bots };
        room.Set(RoomKeys.Mode, scenario.Mode);
        room.Set(RoomKeys.Arena, scenario.Arena);
        room.Set(RoomKeys.RoundTime, $"{scenario.RoundSeconds}");
        room.Set(RoomKeys.Settings, settings.ToJson());
        if (scenario.Room == RoomKind.QuickPlay) room.Set(RoomKeys.RoundsHere, "2");
        return room;
    }

    /// <param name="until">Stops at this fault; null plays to the end.</param>
    public void Play(string? until = null)
    {
        for (int tick = 1; played < scenario.Seconds || acts.Count > 0 || quiet is not null; tick++)
        {
            network.Step(Tick);
            foreach (var device in devices)
            {
                device.Step();
                if (device.World is not null) DeviceSeconds += Tick;
            }
            bool isDisturbed = devices.Any(static device => device.IsDisturbed);
            wasDisturbed |= isDisturbed;
            if (!isDisturbed) undisturbed += Tick;
            if (tick % TicksBetweenChecks == 0 && !isDisturbed) Check();
            if (quiet is null) played += Tick;
            while (quiet is null && acts.TryPeek(out var act) && act.At <= played) Execute(acts.Dequeue());
            if (until is not null && Faults.Exists(fault => fault.Name == until)) return;
        }
    }

    void Report(string fault, string details)
    {
        if (Faults.Exists(known => known.Name == fault)) return;
        Faults.Add(new(fault, network.Now, details));
        timeline?.Add(network.Now, $"FAULT {fault}: {details}");
    }

    // ---- checks ----

    void Check()
    {
        view = new(devices, undisturbed, wasDisturbed, view)
        {
            RoundsEndInTime = !Array.Exists(scenario.Acts, static act => act.Kind == ActKind.EndRound),
        };
        timeline?.Add(network.Now, view);
        watch.Check(view);
        if (quiet is not null) Compare(view);
        wasDisturbed = false;
        foreach (var device in view.Devices)
        {
            foreach (var (name, happens) in Simulation.Situations.All) if (happens(device)) Situations.Add(name);
            foreach (var fighter in device.Fighters) Mix(fighter.Position, fighter.Health);
        }
    }

    void Mix(Vector3 position, float health)
    {
        foreach (float value in (ReadOnlySpan<float>)[position.X, position.Y, position.Z, health])
            Fingerprint = (Fingerprint ^ BitConverter.SingleToUInt32Bits(value)) * 1099511628211;
    }

    /// <summary>Everybody rests; what is still different after some seconds stays different.</summary>
    void Compare(MatchView now)
    {
        quiet = wasDisturbed ? 0 : quiet + Tick * TicksBetweenChecks;
        foreach (var device in devices) MatchControl.LetBotsRest(device, true);
        if (quiet < Quiet || quiet % 1 > 0) return;
        var differences = Comparison.Differences(now).ToList();
        if (differences.Count > 0 && quiet < LongestQuiet) return;
        foreach (var (fact, details) in differences) Report($"Devices disagree about {fact}", details);
        Rest(false);
        quiet = null;
    }

    void Rest(bool rest)
    {
        foreach (var device in devices)
        {
            device.Rests = rest;
            MatchControl.LetBotsRest(device, rest);
        }
    }

    // ---- acts ----

    void Execute(Act act)
    {
        if (act.Kind == ActKind.Compare)
        {
            timeline?.Add(network.Now, "Compare");
            quiet = 0;
            Rest(true);
            return;
        }
        var device = act.Device == Act.Host ? Array.Find(devices, static d => d.Link is { Room: { Me: > 0, IsHost: true } })
            : devices[act.Device];
        if (device is null) return;
        timeline?.Add(network.Now, $"{act with { Device = device.Number }}");
        switch (act.Kind)
        {
            case ActKind.Join:
                device.Start();
                device.Destination = Destination.Room;
                break;
            case ActKind.ReturnToRoom: device.Destination = Destination.Room; break;
            case ActKind.LeaveToMenu: device.Destination = Destination.Menu; break;
            case ActKind.PlayAlone: device.Destination = Destination.SinglePlayer; break;
            case ActKind.Kill: device.Kill(); break;
            case ActKind.Interrupt: device.Link?.Interrupt(act.Value); break;
            case ActKind.Stall: device.Stall(act.Value); break;
            case ActKind.Degrade: device.Link?.Degrade(act.Value); break;
            case ActKind.Die: MatchControl.Die(device); break;
            case ActKind.EndRound: MatchControl.EndRound(device); break;
            case ActKind.EndIntermission: MatchControl.EndIntermission(device); break;
        }
    }
}
