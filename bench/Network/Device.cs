using System.Net;
using Engine;
using Game.Bots;
using Game.Match;
using Game.Online;
using Game.Player;
using Network;

namespace Benchmarks;

/// <summary>One of several games in this process that play a match together.</summary>
sealed class Device
{
    readonly List<string> events = [];
    GameManager? followed;

    /// <param name="host">Address of the room; null to host it.</param>
    /// <param name="hitLatency">Collects the time until this device receives a hit. Not used by the host.</param>
    public Device(int number, IPEndPoint? host, string mode, int roundSeconds, Spread hitLatency)
    {
        World = new InProcessGame(number, mode, roundSeconds).World;
        using var visit = World.Enter();
        Lobby = host is null ? RoomMembership.Host(new(IPAddress.Loopback, 0))
            : RoomMembership.Join(new LatencyProbe(RoomMembership.LinkTo(host), hitLatency));
    }

    public World World { get; }
    public RoomMembership Lobby { get; }

    /// <summary>True while the player is in a round that has started.</summary>
    public bool IsPlaying
    {
        get
        {
            using var visit = World.Enter();
            return GameManager.Instance is { IsFrozen: false };
        }
    }

    public Traffic Traffic => ((RoomClient)((LatencyProbe)Lobby.Connection.Link).Link).Traffic;

    /// <summary>Returns the current match if it has changed since the last call, otherwise null.</summary>
    public GameManager? NewMatch()
    {
        if (GameManager.Instance is not { } match || match == followed) return null;
        followed = match;
        match.RoundEnded += _ => events.Add($"round {match.RoundsPlayed} won by {match.Winner}");
        PlayerLife.AnyPlayerDied += death => events.Add($"{death.Victim.PlayerId.Id} by {(death.Killer is { } k ? k.PlayerId.Id : -1)} "
            + $"with {death.WeaponId}{(death.IsHeadShot ? ", head" : "")}");
        return match;
    }

    /// <summary>Stops the player, so that all pending messages can arrive.</summary>
    public void Rest()
    {
        using var visit = World.Enter();
        foreach (var player in GameManager.Instance?.Players.ToArray() ?? [])
        {
            if (player.Find<BotBrain>() is { } brain) brain.Enabled = false;
            player.PlayerController.Input = default;
        }
    }

    /// <summary>Returns the state of the match and of all players on this device. It must be the same on all devices.</summary>
    public List<string> DescribeMatch()
    {
        using var visit = World.Enter();
        if (GameManager.Instance is not { } match) return [$"out of the match: {RoomMembership.LastEnding}"];
        return [.. events.GroupBy(static e => e).Select(static e => $"{e.Count()} x {e.Key}"), .. match.Players.Select(static p =>
        {
            var score = p.Score;
            return $"{p.PlayerId.NameWithId}: team {p.PlayerId.TeamId}, {score.Kills} kills, {score.Deaths} deaths, "
                + $"{score.HeadShots} by the head, weapon {p.WeaponManager.CurrentWeaponId}, alive {p.IsAlive()}";
        })];
    }

    public void Leave()
    {
        using (World.Enter()) Lobby.Leave();
        World.Step(1 / 60f);
    }
}
