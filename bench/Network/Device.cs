using System.Net;
using Engine;
using Game.Campaign.Bots;
using Game.Match;
using Game.Online;
using Game.Player;
using Network;

namespace Benchmarks;

/// <summary>One of several games in this process that play a match together, each by itself.</summary>
sealed class Device
{
    readonly List<string> told = [];
    GameManager? followed;

    /// <param name="host">Where the room is; null opens one.</param>
    /// <param name="hears">How long it takes until this device hears of a hit; the host's doesn't listen.</param>
    public Device(int number, IPEndPoint? host, string mode, int roundSeconds, Spread hears)
    {
        World = new GameHere(number, mode, roundSeconds).World;
        using var visit = World.Enter();
        Lobby = host is null ? LobbyManager.Host(new(IPAddress.Loopback, 0))
            : LobbyManager.Join(new Ear(LobbyManager.LinkTo(host), hears));
    }

    public World World { get; }
    public LobbyManager Lobby { get; }

    /// <summary>Its player is in a round, and the weapons work.</summary>
    public bool Plays
    {
        get
        {
            using var visit = World.Enter();
            return GameManager.Instance is { IsFrozen: false };
        }
    }

    public Traffic Traffic => ((RoomClient)((Ear)Lobby.Connection.Link).Link).Traffic;

    /// <summary>The match that it has come into; null while it is in none, and when it was asked about that one before.</summary>
    public GameManager? NewMatch()
    {
        if (GameManager.Instance is not { } match || match == followed) return null;
        followed = match;
        match.RoundEnded += _ => told.Add($"round {match.RoundsPlayed} won by {match.Winner}");
        PlayerManager.OnePlayerDied += death => told.Add($"{death.Victim.PlayerId.Id} by {(death.Killer is { } k ? k.PlayerId.Id : -1)} "
            + $"with {death.WeaponUsed}{(death.IsHeadShot ? ", head" : "")}");
        return match;
    }

    /// <summary>He stands and does nothing any more, so that what is on its way can arrive.</summary>
    public void Rest()
    {
        using var visit = World.Enter();
        foreach (var player in GameManager.Instance?.Players.ToArray() ?? [])
        {
            if (player.Find<BotBrain>() is { } brain) brain.Enabled = false;
            player.PlayerController.Wish = default;
        }
    }

    /// <summary>What it has been told of the match, and how all players stand: in this all must agree.</summary>
    public List<string> Knows()
    {
        using var visit = World.Enter();
        if (GameManager.Instance is not { } match) return [$"out of the match: {LobbyManager.LastEnding}"];
        return [.. told.GroupBy(static t => t).Select(static t => $"{t.Count()} x {t.Key}"), .. match.Players.Select(static p =>
        {
            var done = p.Score;
            return $"{p.PlayerId.UniqueId}: team {p.PlayerId.TeamId}, {done.Kills} kills, {done.Deaths} deaths, "
                + $"{done.HeadShots} by the head, weapon {p.WeaponManager.CurrentWeaponId}, alive {p.IsAlive()}";
        })];
    }

    public void Leave()
    {
        using (World.Enter()) Lobby.Leave();
        World.Step(1 / 60f);
    }
}
