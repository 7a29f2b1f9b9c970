using System.Numerics;
using Game.Match;
using Network;

namespace Simulation;

/// <summary>Plays one scenario and collects its faults. The same scenario always plays the same match.</summary>
sealed class SimulationRun
{
    const double Tick = .01;
    const int TicksBetweenChecks = 25;

    readonly Scenario scenario;
    readonly SimulatedNetwork network;
    readonly Device[] devices;
    readonly Watch watch;
    readonly Timeline? timeline;
    readonly Queue<Act> acts;
    MatchView? view;
    double undisturbed, acted;

    /// <param name="timeline">Gets everything that happens; null when nobody reads it.</param>
    public SimulationRun(Scenario scenario, Timeline? timeline = null)
    {
        (this.scenario, this.timeline) = (scenario, timeline);
        network = new(scenario.Seed, default, () => RoomOf(scenario)) { IsLocal = scenario.Room == RoomKind.Local };
        network.MessageDropped += (link, message) => Report("The room drops an honest player's message",
            $"{Array.Find(devices!, device => device.Link == link)?.Name}: {message}");
        devices = [.. scenario.Players.Select((player, number) => new Device(number, player, network, scenario.Seed))];
        foreach (var device in devices) device.Faulted += (fault, details) => Report(fault, $"{device.Name}: {details}");
        watch = new(Report);
        acts = new(scenario.Acts);
    }

    /// <summary>Each kind once, in order.</summary>
    public List<Fault> Faults { get; } = [];

    /// <summary>Of everything that all devices have shown at every check.</summary>
    public ulong Fingerprint { get; private set; } = 14695981039346656037;

    /// <summary>Seconds that were played, added up over all devices.</summary>
    public double DeviceSeconds { get; private set; }

    static Room RoomOf(Scenario scenario)
    {
        var room = new Room();
        var settings = new GameStartData { KorridName = scenario.Arena, NoOfBots = scenario.Bots };
        room.Set(RoomKeys.Mode, scenario.Mode);
        room.Set(RoomKeys.Arena, scenario.Arena);
        room.Set(RoomKeys.RoundTime, $"{scenario.RoundSeconds}");
        room.Set(RoomKeys.Settings, settings.SerializeGameStartData());
        if (scenario.Room == RoomKind.QuickPlay) room.Set(RoomKeys.RoundsHere, "2");
        return room;
    }

    /// <param name="until">Stops at this fault; null plays to the end.</param>
    public void Play(string? until = null)
    {
        for (int tick = 1; acted < scenario.Seconds || acts.Count > 0; tick++)
        {
            network.Step(Tick);
            foreach (var device in devices)
            {
                device.Step();
                if (device.World is not null) DeviceSeconds += Tick;
            }
            if (!devices.Any(static device => device.IsDisturbed)) undisturbed += Tick;
            if (tick % TicksBetweenChecks == 0) Check();
            acted += Tick;
            while (acts.TryPeek(out var act) && act.At <= acted) Execute(acts.Dequeue());
            if (until is not null && Faults.Exists(fault => fault.Name == until)) return;
        }
    }

    void Report(string fault, string details)
    {
        if (Faults.Exists(known => known.Name == fault)) return;
        Faults.Add(new(fault, network.Now, details));
        timeline?.Add(network.Now, $"FAULT {fault}: {details}");
    }

    void Check()
    {
        if (devices.Any(static device => device.IsDisturbed)) return;
        view = new(devices, undisturbed, view);
        watch.Check(view);
        timeline?.Add(network.Now, view);
        foreach (var device in view.Devices)
            foreach (var fighter in device.Fighters) Mix(fighter.Position, fighter.Health);
    }

    void Mix(Vector3 position, float health)
    {
        foreach (float value in (ReadOnlySpan<float>)[position.X, position.Y, position.Z, health])
            Fingerprint = (Fingerprint ^ BitConverter.SingleToUInt32Bits(value)) * 1099511628211;
    }

    void Execute(Act act)
    {
        var device = act.Device == Act.Master ? Array.Find(devices, static d => d.Link is { Room: { Me: > 0, IsMaster: true } })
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
        }
    }
}
