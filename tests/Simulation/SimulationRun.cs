/*
 * Plays the actions of a scenario on devices that share one simulated network, and notes what goes
 * wrong. Play advances the network and the devices in fixed ticks, checks the invariants while
 * nothing is disturbed, and executes the actions that are due. A check builds a view linked to the
 * previous one, which then serves the timeline, the checker, the situations and the fingerprint. A
 * Compare action idles all devices and holds back later actions until the devices agree or the
 * wait is over. Faults found by the network, the devices, the checker and the comparison all go
 * through Report.
 */
using System.Numerics;
using Game.Modes;
using Network;

namespace Simulation;

/// <summary>A violated invariant, with the time when it was first found.</summary>
readonly record struct Fault(string Name, double At, string Details);

/// <summary>Plays one scenario and collects its faults. The same scenario always plays the same match.</summary>
sealed class SimulationRun
{
    const double Tick = .01, MinIdle = 6, MaxIdle = 16;
    /// <summary>
    /// 25 ticks of .01 s make .25 s, which a double holds exactly. Compare needs this to recognize
    /// whole seconds.
    /// </summary>
    const int TicksBetweenChecks = 25;

    readonly Scenario scenario;
    readonly SimulatedNetwork network;
    readonly Device[] devices;
    readonly InvariantChecker checker;
    readonly Timeline? timeline;
    readonly Queue<ScenarioAction> actions;
    MatchView? view;
    /// <summary>
    /// A disturbance halts the first sum without resetting it. The second is the clock for the
    /// actions, and stands still during a comparison.
    /// </summary>
    double undisturbed, played;
    bool wasDisturbed;

    /// <summary>Seconds without input or disturbance before a comparison; null if none is pending.</summary>
    double? idleFor;

    /// <param name="timeline">Log of all events, or null.</param>
    public SimulationRun(Scenario scenario, Timeline? timeline = null)
    {
        (this.scenario, this.timeline) = (scenario, timeline);
        // The network calls RoomOf again whenever it opens another room, so later rooms start with
        // the same settings.
        network = new(scenario.Seed, default, () => RoomOf(scenario)) { IsLocal = scenario.Room == RoomKind.Local };
        devices = [.. scenario.Players.Select((player, number) => new Device(number, player, network, scenario.Seed))];
        network.MessageDropped += (link, message) => Report("The room drops an honest player's message",
            $"{Array.Find(devices, device => device.Link == link)?.Name}: {message}");
        network.HostRefused += () => Report("A host is replaced at the request of honest players", "");
        foreach (var device in devices) device.Faulted += (fault, details) => Report(fault, $"{device.Name}: {details}");
        checker = new(Report);
        actions = new(scenario.Actions);
    }

    /// <summary>The first fault of each kind.</summary>
    public List<Fault> Faults { get; } = [];

    /// <summary>Names of the <see cref="Simulation.Situations"/> that have occurred.</summary>
    public HashSet<string> Situations { get; } = [];

    /// <summary>Hash of all positions and health values at every check.</summary>
    public ulong Fingerprint { get; private set; } = 14695981039346656037;

    /// <summary>Simulated seconds, summed over all devices.</summary>
    public double DeviceSeconds { get; private set; }
    /// <summary>
    /// Counts an action as soon as it leaves the queue, even if it found no device to act on. After
    /// Play has stopped at a fault, the Shrinker starts from this many actions and ignores the
    /// rest.
    /// </summary>
    public int ActionsPlayed => scenario.Actions.Length - actions.Count;

    static Room RoomOf(Scenario scenario)
    {
        var room = new Room { HasLobby = scenario.Room != RoomKind.QuickPlay };
        var settings = new MatchSettings { ArenaName = scenario.Arena, BotCount = scenario.Bots };
        room.Set(RoomKeys.Mode, scenario.Mode);
        room.Set(RoomKeys.Arena, scenario.Arena);
        room.Set(RoomKeys.RoundTime, $"{scenario.RoundSeconds}");
        room.Set(RoomKeys.Settings, settings.ToJson());
        // A room with a lobby stays in its initial phase, while quick play goes straight to the
        // match.
        if (room.HasLobby) return room;
        room.Set(RoomKeys.RoundsHere, "2");
        room.SetPhase(Phase.Match);
        return room;
    }

    /// <param name="until">Stops at this fault; null plays to the end.</param>
    public void Play(string? until = null)
    {
        // A pending comparison or action keeps the loop going beyond the scenario's duration.
        for (int tick = 1; played < scenario.Seconds || actions.Count > 0 || idleFor is not null; tick++)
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
            // A check that falls into a disturbance is skipped, not postponed, and wasDisturbed
            // stays set for the next one. If ticks 40 to 60 are disturbed, there is no check at
            // 50, and the one at 75 learns of the disturbance.
            if (tick % TicksBetweenChecks == 0 && !isDisturbed) Check();
            // With the clock halted, actions keep their distance from a comparison: one due a
            // second after Compare happens about a second after the comparison has ended, however
            // long it took.
            if (idleFor is null) played += Tick;
            while (idleFor is null && actions.TryPeek(out var action) && action.At <= played) Execute(actions.Dequeue());
            if (until is not null && Faults.Exists(fault => fault.Name == until)) return;
        }
    }

    void Report(string fault, string details)
    {
        // An invariant that stays violated would otherwise add a fault at every check. The first
        // report keeps its time and details.
        if (Faults.Exists(known => known.Name == fault)) return;
        Faults.Add(new(fault, network.Now, details));
        timeline?.Add(network.Now, $"FAULT {fault}: {details}");
    }

    // ---- checks ----

    void Check()
    {
        view = new(devices, undisturbed, wasDisturbed, view)
        {
            RoundsEndInTime = !Array.Exists(scenario.Actions, static action => action.Kind == ActionKind.EndRound),
        };
        timeline?.Add(network.Now, view);
        checker.Check(view);
        if (idleFor is not null) Compare(view);
        // Reset only after the view and Compare have read it.
        wasDisturbed = false;
        foreach (var device in view.Devices)
        {
            // The namespace is needed because the property Situations hides the class of that name
            // here.
            foreach (var (name, happens) in Simulation.Situations.All) if (happens(device)) Situations.Add(name);
            foreach (var fighter in device.Fighters) AddToFingerprint(fighter.Position, fighter.Health);
        }
    }

    /// <summary>
    /// Hashes the exact bits, and multiplies after each value so that the order counts too.
    /// Fighters must therefore come in the same order for two runs to match.
    /// </summary>
    void AddToFingerprint(Vector3 position, float health)
    {
        foreach (float value in (ReadOnlySpan<float>)[position.X, position.Y, position.Z, health])
            Fingerprint = (Fingerprint ^ BitConverter.SingleToUInt32Bits(value)) * 1099511628211;
    }

    /// <summary>Compares all devices after some seconds without input. Reports differences that remain.</summary>
    void Compare(MatchView now)
    {
        // Any disturbance since the last check starts the wait again from 0.
        idleFor = wasDisturbed ? 0 : idleFor + Tick * TicksBetweenChecks;
        foreach (var device in devices) MatchControl.PauseBots(device, true);
        // Compares only at whole seconds from MinIdle on: at 6, 7, 8 and so on, but not at 6.25.
        if (idleFor < MinIdle || idleFor % 1 > 0) return;
        var differences = Comparison.Differences(now).ToList();
        if (scenario.ComparesSounds) differences.AddRange(SoundComparison.Differences(now));
        // Differences may still settle, so they count only if they remain at 16 seconds. Without
        // any, the comparison ends at once.
        if (differences.Count > 0 && idleFor < MaxIdle) return;
        foreach (var (fact, details) in differences) Report($"Devices disagree about {fact}", details);
        SetIdle(false);
        idleFor = null;
    }

    void SetIdle(bool isIdle)
    {
        foreach (var device in devices)
        {
            device.IsIdle = isIdle;
            MatchControl.PauseBots(device, isIdle);
        }
    }

    // ---- actions ----

    void Execute(ScenarioAction action)
    {
        if (action.Kind == ActionKind.Compare)
        {
            timeline?.Add(network.Now, "Compare");
            idleFor = 0;
            SetIdle(true);
            return;
        }
        // The host is looked up when the action happens, because it depends on who has joined by
        // then. Other numbers are indices into the scenario's players.
        var device = action.Device != ScenarioAction.Host ? devices[action.Device]
            : Array.Find(devices, static d => d.Link is { Room: { Me: > 0, IsHost: true } });
        // Without a host in a room, the action has no effect.
        if (device is null) return;
        timeline?.Add(network.Now, $"{action with { Device = device.Number }}");
        switch (action.Kind)
        {
            case ActionKind.Join:
                device.Start();
                device.Destination = Destination.Room;
                break;
            case ActionKind.ReturnToRoom: device.Destination = Destination.Room; break;
            case ActionKind.LeaveToMenu: device.Destination = Destination.Menu; break;
            case ActionKind.PlayAlone: device.Destination = Destination.SinglePlayer; break;
            case ActionKind.Kill: device.Kill(); break;
            case ActionKind.Interrupt: device.Link?.Interrupt(action.Value); break;
            case ActionKind.Stall: device.Stall(action.Value); break;
            case ActionKind.Degrade: device.Link?.Degrade(action.Value); break;
            case ActionKind.Die: MatchControl.Die(device); break;
            // Acts on all devices in the same room as the chosen one, not just on that device.
            case ActionKind.EndRound or ActionKind.EndIntermission:
                foreach (var member in devices.Where(other => other.Link?.Entered == device.Link?.Entered))
                    MatchControl.EndPhase(member, isIntermission: action.Kind == ActionKind.EndIntermission);
                break;
        }
    }
}
