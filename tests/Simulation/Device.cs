using Engine;
using Game;
using Game.Core;
using Game.Menu;
using Game.Online;

namespace Simulation;

/// <summary>Screen to which a simulated player navigates, with the same calls as the game's buttons.</summary>
enum Destination { Menu, Room, SinglePlayer }

/// <summary>A simulated computer with a complete client, its own frame rate and connection, and a scripted player.</summary>
sealed class Device(int number, SimulatedPlayer player, SimulatedNetwork network, int seed)
{
    const double NavigationInterval = .5;
    static readonly DateTime firstDay = new(2030, 5, 4, 9, 0, 0, DateTimeKind.Utc);

    double lastFrame, nextFrame, nextNavigation, stalledUntil;
    int starts;

    public int Number => number;
    public string Name => $"P{number}";

    /// <summary>The running client, or null.</summary>
    public World? World { get; private set; }
    public ScriptedPlayer? Player { get; private set; }
    public SimulatedLink? Link { get; private set; }
    public Recorder Recorder => recorder ??= new(this);
    Recorder? recorder;
    public double Now => network.Now;
    public Destination Destination { get; set; }

    /// <summary>True to stop the player's input while devices are compared.</summary>
    public bool IsIdle { get; set; }

    /// <summary>True while the client is stalled or its connection interrupted. Time limits don't apply then.</summary>
    public bool IsDisturbed => World is not null && (network.Now < stalledUntil || Link is { IsInterrupted: true });

    public RoundKey RoundOf(int round) => new(Link?.Entered, Link?.Room.Match ?? 0, round);

    /// <summary>Raised when the client logs an error or rejects a message, with the kind of fault and details.</summary>
    public event Action<string, string>? Faulted;

    // ---- running ----

    /// <summary>Starts the client if it doesn't run.</summary>
    public void Start()
    {
        if (World is not null) return;
        starts++;
        World = new World { Random = new Random(seed * 8191 + number * 127 + starts) };        // restarts differ
        if (player.Uptime > 0) World.Step((float)player.Uptime);
        using var visit = World.Enter();
        var world = World;
        world.Log.Sink = (level, text) => { if (level == "error") Faulted?.Invoke("An error is logged", text); };
        GameClock.Computer = () => firstDay.AddSeconds(world.RealTime);
        GameRoot.Build(world);
        MatchLimits.MinRoundSeconds = 1;
        OnboardingProgress.End();
        var record = DataManager.Instance!.GameData;
        record.PlayerName = Name;
        if (player.IsRich) record.Cash = 20_000;
        if (player.Gun > 0) { record.OwnedGuns.Add(player.Gun); record.EquippedPrimaryGunId = player.Gun; }
        var settings = DataManager.Instance.Device.GameSettings;
        settings.AutoFire.Current = settings.AutoFireWithMouse.Current = player.HasAutoFire;
        Player = new(world, new Random(seed * 31 + number * 7 + starts));
        Recorder.OnClientStarted();
        world.LoadScene(MenuScene.Name);
        (lastFrame, nextFrame, nextNavigation) = (network.Now, network.Now, network.Now + NavigationInterval);
    }

    /// <summary>Ends the client without saving or disconnecting.</summary>
    public void Kill()
    {
        Link?.Kill();
        (World, Player, Link) = (null, null, null);
    }

    /// <summary>Freezes the client for some seconds.</summary>
    public void Stall(double seconds) => stalledUntil = Math.Max(stalledUntil, network.Now + seconds);

    public void Step()
    {
        if (World is not { } world || network.Now < Math.Max(nextFrame, stalledUntil)) return;
        float elapsed = (float)(network.Now - lastFrame);
        lastFrame = network.Now;
        nextFrame = Math.Max(nextFrame + 1.0 / player.FrameRate, network.Now);
        using var visit = world.Enter();
        if (network.Now >= nextNavigation)
        {
            nextNavigation = network.Now + NavigationInterval;
            Navigate();
        }
        Player!.Update(IsIdle);
        world.Step(elapsed);
        Recorder.RecordSpeeds();
    }

    // ---- navigation ----

    static bool IsInMenu => World.Current.ActiveScene == MenuScene.Name;

    /// <summary>Takes the next step towards the destination.</summary>
    void Navigate()
    {
        if (LoadingScreen.Instance!.IsRequested || World!.ActiveScene == "") return;
        var room = RoomMembership.Instance;
        if (room is null) Link = null;
        switch (Destination)
        {
            case Destination.Room when room is { MayStart: true }: room.StartMatch(); break;
            case Destination.Room when room is not null: break;
            case Destination.Room when IsInMenu: Join(); break;
            case Destination.SinglePlayer when room is null && !IsInMenu: break;
            case Destination.SinglePlayer when room is null: MainMenuManager.Instance!.StartBattle(); break;
            default: Leave(room); break;
        }
    }

    void Join()
    {
        var room = RoomMembership.Join(Link = network.Join(player.Connection, player.Room));
        Recorder.OnJoined(room);
        room.Connection.Rejected += message => Faulted?.Invoke("An honest player's message is rejected", message);
    }

    static void Leave(RoomMembership? room)
    {
        if (!IsInMenu) MainMenuManager.Instance!.ReturnToMenu();
        else room?.Leave();
    }
}
