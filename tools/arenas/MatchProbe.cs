/*
 * Simulates one round without a renderer and fills a Recording with what happened. The constructor
 * builds the world and loads the arena. Run waits for the local player, subscribes to deaths and
 * respawns, then steps the world and samples it about four times a second. OnRespawn opens an
 * entry in lives, Meet notes its first contact, and OnDeath notes its end and removes it. Call Run
 * once for each instance, since it uses up the world's clock.
 */
using System.Numerics;
using Engine;
using Game;
using Game.Arena;
using Game.Bots;
using Game.Core;
using Game.Match;
using Game.Modes;
using Game.Online;
using Game.Player;

namespace ArenaReport;

/// <summary>Plays a round with bots and records what happens where.</summary>
sealed class MatchProbe
{
    public const float Seconds = 300;
    const float SampleEvery = .25f;
    static readonly Vector3 chest = new(0, 2.6f, 0);

    /// <summary>
    /// The current life of each player and the time it began. The same Respawn is in
    /// recording.Respawns, so Respawn must stay a reference type for times written here to reach
    /// the recording. Players have no entry before their first recorded respawn, and Meet and
    /// OnDeath then leave them out.
    /// </summary>
    readonly Dictionary<PlayerManager, (Respawn Life, double At)> lives = [];
    readonly HashSet<ArenaCrate> openedCrates = [];
    readonly Recording recording;
    readonly World world;
    /// <summary>
    /// Stays null if no bot sees a target during play, and Run then records no first contact.
    /// </summary>
    double? firstContact;

    public MatchProbe(string arena, string mode, int seed, Recording recording)
    {
        this.recording = recording;
        world = new World { Random = new Random(seed) };
        world.Log.Sink = static (level, text) => { if (level == "error") Console.Error.WriteLine(text); };
        using var scope = world.Enter();
        GameRoot.Build(world);
        world.Drawing.HasRenderer = false;
        MatchSettings.Current.Mode = GameMode.Of(mode)!;
        PlayerSpawner.IsLocalPlayerAutomated = true;
        (MatchSettings.Current.BotCount, MatchSettings.Current.RoundSeconds) = (MatchLimits.MaxBots, (int)Seconds);
        world.LoadScene(arena);
    }

    public void Run()
    {
        using var scope = world.Enter();
        // The handlers below need the match and its players, which exist only after some steps of
        // the world.
        world.RunUntil(static () => GameManager.Instance is { } match && match.LocalPlayer.Exists());
        PlayerLife.AnyPlayerDied += OnDeath;
        var match = GameManager.Instance!;
        foreach (var player in match.Players) player.Life.Respawned += () => OnRespawn(player);
        for (double next = 0; world.Time < Seconds; world.Step(World.PhysicsStep))
        {
            if (world.Time < next) continue;
            // Counts from the present time, so samples are at least 0.25 seconds apart and a late
            // one isn't made up for.
            next = world.Time + SampleEvery;
            Sample(match);
        }
        // Positive if team one is ahead, 0 for a draw.
        recording.Leads.Add(match.Scoreboard.TeamScore(1) - match.Scoreboard.TeamScore(2));
        if (firstContact is { } seconds) recording.FirstContacts.Add(seconds);
    }

    void OnRespawn(PlayerManager player)
    {
        var at = player.Object.Position;
        var enemies = GameManager.Instance!.Players.FindAll(other => other != player && other.Exists() && other.IsAlive()
            && other.IsOpponentOf(player));
        // Min throws on an empty list of numbers, so a respawn without living enemies gets an
        // infinite distance.
        float distance = enemies.Count > 0 ? enemies.Min(enemy => Vector3.Distance(enemy.Object.Position, at)) : float.PositiveInfinity;
        // The line goes from the enemy's eye to a point 2.6 above the respawn position, because a
        // line to the ground would be blocked by low cover.
        bool inView = enemies.Exists(enemy => !world.Physics.Blocked(enemy.Eye, at + chest, GameLayers.Opaque));
        var life = new Respawn(at, distance, inView, !player.IsBot);
        lives[player] = (life, world.Time);
        recording.Respawns.Add(life);
    }

    void OnDeath(DeathNotice death)
    {
        var at = death.Victim.Object.Position;
        recording.Deaths.Add(at);
        // Deaths without a killer and deaths by one's own hand count as deaths but not as kills.
        if (death.Killer.IfExists() is { } killer && killer != death.Victim)
            recording.Kills.Add(new(killer.PlayerId.TeamId, death.WeaponId, Vector3.Distance(killer.Object.Position, at)));
        // Removing the entry keeps later contacts from changing a life that has ended.
        if (lives.Remove(death.Victim, out var now)) now.Life.DeadAfter = world.Time - now.At;
    }

    void Sample(GameManager match)
    {
        // An inactive crate counts as opened. HashSet.Add returns true only the first time, so
        // each crate is recorded at most once a match. Who opened it is an estimate: the team of
        // the nearest living player at this sample, or 0 if nobody is alive.
        foreach (var crate in CrateManager.Instance!.Crates)
            if (!crate.Object.Active && openedCrates.Add(crate))
                recording.OpenedCrates.Add((crate.Id, match.Players.Where(static player => player.Exists() && player.IsAlive())
                    .MinBy(player => Vector3.Distance(player.Object.Position, crate.Object.Position))?.PlayerId.TeamId ?? 0));
        foreach (var player in match.Players)
        {
            if (!player.Exists() || !player.IsAlive()) continue;
            recording.Positions.Add(player.Object.Position);
            // Skips players without a BotBrain as well as those who see no target.
            if (player.Find<BotBrain>() is not { SeesTarget: true } brain) continue;
            if (match.Phase == MatchPhase.Playing) firstContact ??= match.SecondsPlayed;
            Meet(player);
            // Being seen is contact too, even if the target hasn't noticed the player.
            if (brain.Target.IfExists() is { } seen) Meet(seen);
        }
    }

    void Meet(PlayerManager player)
    {
        // The earliest contact wins: after a respawn at 12.0, samples at 13.5 and 14.0 give 1.5,
        // then min(1.5, 2.0) = 1.5.
        if (lives.TryGetValue(player, out var now)) now.Life.ContactAfter = Math.Min(now.Life.ContactAfter, world.Time - now.At);
    }
}
