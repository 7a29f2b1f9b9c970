using System.Numerics;
using Engine;
using Game;
using Game.Bots;
using Game.Core;
using Game.Match;
using Game.Modes;
using Game.Online;
using Game.Player;

namespace ArenaReport;

/// <summary>Plays a round with bots and records positions, deaths and respawns.</summary>
sealed class MatchProbe
{
    const float Seconds = 300, SampleEvery = .25f;
    static readonly Vector3 chest = new(0, 2.6f, 0);

    readonly Dictionary<PlayerManager, (Respawn Life, double At)> lives = [];
    readonly Recording recording;
    readonly World world;

    public MatchProbe(string arena, string mode, int seed, Recording recording)
    {
        this.recording = recording;
        world = new World { Random = new Random(seed) };
        world.Log.Sink = static (level, text) => { if (level == "error") Console.Error.WriteLine(text); };
        using var scope = world.Enter();
        GameRoot.Build(world);
        MatchSettings.Current.Mode = GameMode.Of(mode)!;
        PlayerSpawner.IsLocalPlayerAutomated = true;
        (MatchSettings.Current.BotCount, MatchSettings.Current.RoundSeconds) = (PlayerSpawner.MaxBots, (int)Seconds);
        world.LoadScene(arena);
    }

    public void Run()
    {
        using var scope = world.Enter();
        world.RunUntil(static () => GameManager.Instance is { } match && match.LocalPlayer.Exists());
        PlayerLife.AnyPlayerDied += OnDeath;
        foreach (var player in GameManager.Instance!.Players) player.Life.Respawned += () => OnRespawn(player);
        for (double next = 0; world.Time < Seconds; world.Step(World.PhysicsStep))
        {
            if (world.Time < next) continue;
            next = world.Time + SampleEvery;
            Sample();
        }
    }

    void OnRespawn(PlayerManager player)
    {
        var at = player.Object.Position;
        bool inView = GameManager.Instance!.Players.Any(other => other != player && other.Exists() && other.IsAlive()
            && other.IsOpponentOf(player) && !world.Physics.Blocked(other.Eye, at + chest, GameLayers.Opaque));
        var life = new Respawn(at, inView, !player.IsBot);
        lives[player] = (life, world.Time);
        recording.Respawns.Add(life);
    }

    void OnDeath(DeathNotice death)
    {
        recording.Deaths.Add(death.Victim.Object.Position);
        if (lives.Remove(death.Victim, out var now)) now.Life.DeadAfter = world.Time - now.At;
    }

    void Sample()
    {
        foreach (var player in GameManager.Instance!.Players)
        {
            if (!player.Exists() || !player.IsAlive()) continue;
            recording.Positions.Add(player.Object.Position);
            if (player.Find<BotBrain>() is not { SeesTarget: true } brain) continue;
            Meet(player);
            if (brain.Target.IfExists() is { } seen) Meet(seen);
        }
    }

    void Meet(PlayerManager player)
    {
        if (lives.TryGetValue(player, out var now)) now.Life.ContactAfter = Math.Min(now.Life.ContactAfter, world.Time - now.At);
    }
}
