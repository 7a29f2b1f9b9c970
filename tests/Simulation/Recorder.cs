using System.Numerics;
using Engine;
using Game.Economy;
using Game.Match;
using Game.Online;
using Game.Player;
using Network;

namespace Simulation;

/// <summary>A round of a match in a room, the same for all devices.</summary>
readonly record struct RoundKey(Room? Room, int Match, int Round);

/// <summary>A death, recorded on the device that controlled the victim.</summary>
/// <param name="Life">Number of the victim's life that ended.</param>
readonly record struct RecordedDeath(RoundKey Round, PlayerManager Victim, int Life, int Killer, SimulatedLink? Link, double At)
{
    const double MessageDelay = 1;

    /// <summary>True if the connection was lost at that moment, so others may never receive the message.</summary>
    public bool IsUncertain => Link is not null && At > Link.LostAt - MessageDelay;

    /// <summary>True until the scoreboards count it.</summary>
    public bool IsPending => Victim.PlayerHealth.IsDeathPending && Victim.Life.Number == Life;
}

/// <summary>A sound that was played in the arena.</summary>
/// <param name="Fighter">Id of the player or bot who made it, or -1.</param>
readonly record struct RecordedSound(string Id, int Fighter, Vector3 Position, double At);

/// <summary>Records short events on a device: hits, deaths, sounds, speeds, results and chat messages.</summary>
sealed class Recorder(Device device)
{
    const double HostTimeout = 12;

    readonly HashSet<PlayerManager> watched = [];
    readonly Dictionary<PlayerManager, (int Life, float Speed)> topSpeeds = [];
    GameManager? match;
    bool wasHost;
    double replacedAt = double.NegativeInfinity;

    /// <summary>Deaths of fighters that this device controlled, including those before a restart of its client.</summary>
    public List<RecordedDeath> Deaths { get; } = [];

    /// <summary>Number of hits shown on fighters of other devices.</summary>
    public int Hits { get; private set; }

    /// <summary>The latest round result shown on this device, and its scoreboard.</summary>
    public (object Match, int Round, bool IsVictory, string Scoreboard)? Result { get; private set; }

    /// <summary>Chat messages since joining the room, with the time of their arrival.</summary>
    public List<(string Line, double At)> ChatLines { get; private set; } = [];
    public int ItemsUsed { get; private set; }

    /// <summary>Sounds since this device entered the match, and the time when it did.</summary>
    public List<RecordedSound> Sounds { get; } = [];
    public double MatchSince { get; private set; }

    /// <summary>Subscribes to the events of a new client.</summary>
    public void OnClientStarted()
    {
        Supplies.Current.Used += _ => ItemsUsed++;
        PlayerLife.AnyPlayerDied += OnPlayerDied;
        World.Current.Sound.Started += (id, emitter, position) =>
            Sounds.Add(new(id, emitter is null ? -1 : PlayerManager.Of(emitter)?.PlayerId.Id ?? -1, position, device.Now));
    }

    /// <summary>Subscribes to the chat of a room.</summary>
    public void OnJoined(RoomMembership room)
    {
        var lines = ChatLines = [];
        room.ChatReceived += (_, line) => lines.Add((line, device.Now));
    }

    /// <summary>True if this device hung or was interrupted as the host, so that what happened to its bots doesn't count.</summary>
    public bool WasReplacedAsHostAfter(double time) => replacedAt > time && replacedAt - time < HostTimeout;

    /// <summary>Subscribes to a new match and to new players.</summary>
    public void Watch(GameManager current)
    {
        if (wasHost && !current.IsHost) replacedAt = device.Now;
        wasHost = current.IsHost;
        if (match != current)
        {
            match = current;
            watched.Clear();
            topSpeeds.Clear();
            Sounds.Clear();
            MatchSince = device.Now;
            current.RoundEnded += won =>
            {
                Result = (current, current.State.Round, won, ScoreboardOf(current));
                Deaths.RemoveAll(static death => death.IsPending); // too late to count in the round
            };
        }
        foreach (var player in current.Players)
            if (watched.Add(player) && !player.IsOwned) player.DamageHandler.Hit += _ => Hits++;
    }

    static string ScoreboardOf(GameManager match) =>
        $"winner {match.Winner}, {match.Scoreboard.TeamScore(1)} to {match.Scoreboard.TeamScore(2)}, "
        + string.Join(", ", match.Ranking().Select(static player => $"{player.PlayerId.Id}: {player.Score}"));

    /// <summary>Highest speed over ground at which this device has shown a player in their current life.</summary>
    public float TopSpeedOf(PlayerManager player) => topSpeeds.GetValueOrDefault(player).Speed;

    /// <summary>
    /// Records how fast all players move. Called after each frame. The first ones of a match don't count for replicas: behind the loading
    /// screen, those of players who were there before still come to their places.
    /// </summary>
    public void RecordSpeeds()
    {
        const double loading = .5;
        bool isLoading = device.Now < MatchSince + loading;
        foreach (var player in GameManager.Instance?.Players ?? [])
        {
            if (!player.Exists() || isLoading && !player.IsOwned) continue;
            var (life, top) = topSpeeds.GetValueOrDefault(player);
            float speed = (player.Mover.Velocity with { Y = 0 }).Length();
            topSpeeds[player] = (player.Life.Number, life == player.Life.Number ? Math.Max(top, speed) : speed);
        }
    }

    void OnPlayerDied(DeathNotice death)
    {
        if (!death.Victim.IsOwned || death.Killer is not { } killer || killer == death.Victim) return;
        // The room already has another host, whose copy of the bot counts.
        if (death.Victim.IsBot && device.Link is { Entered: { } room, Member.Id: var me } && room.State.Host != me) return;
        Deaths.Add(new(device.RoundOf(GameManager.Instance!.State.Round), death.Victim, death.Victim.Life.Number, killer.PlayerId.Id,
            device.Link, device.Now));
    }
}
