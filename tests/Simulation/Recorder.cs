using Game.Economy;
using Game.Match;
using Game.Online;
using Game.Player;
using Network;

namespace Simulation;

/// <summary>A round of a match in a room, the same for all devices.</summary>
readonly record struct RoundKey(Room? Room, int Match, int Round);

/// <summary>The death of a fighter, on the device that controlled it.</summary>
readonly record struct RecordedDeath(RoundKey Round, int Killer, SimulatedLink? Link, double At)
{
    const double OnItsWay = 1;

    /// <summary>The connection broke just then, so others may never hear of it.</summary>
    public bool IsUncertain => Link is not null && At > Link.LostAt - OnItsWay;
}

/// <summary>Remembers what a device shows only for a moment: hits, deaths, results and chat messages.</summary>
sealed class Recorder(Device device)
{
    readonly HashSet<PlayerManager> watched = [];
    GameManager? match;

    /// <summary>Deaths of fighters that this device controlled, also before its client was started again.</summary>
    public List<RecordedDeath> Deaths { get; } = [];

    /// <summary>Hits that this device has shown on fighters of others.</summary>
    public int Hits { get; private set; }

    /// <summary>The latest result: the round, and whether this device's player was shown a victory.</summary>
    public (object Match, int Round, bool IsVictory)? Result { get; private set; }

    /// <summary>Chat messages of the current stay in a room, and when they arrived.</summary>
    public List<(string Line, double At)> ChatLines { get; private set; } = [];
    public int ItemsUsed { get; private set; }

    public void Started()
    {
        Supplies.Current.Used += _ => ItemsUsed++;
        PlayerLife.AnyPlayerDied += Died;
    }

    public void Joined(LobbyManager room)
    {
        var lines = ChatLines = [];
        room.ChatReceived += (_, line) => lines.Add((line, device.Now));
    }

    /// <summary>Subscribes to what has appeared since the last call.</summary>
    public void Watch(GameManager current)
    {
        if (match != current)
        {
            match = current;
            watched.Clear();
            current.RoundEnded += won => Result = (current, current.State.Round, won);
        }
        foreach (var player in current.Players)
            if (watched.Add(player) && !player.IsOwned) player.DamageHandler.Hit += _ => Hits++;
    }

    void Died(DeathNotice death)
    {
        if (!death.Victim.IsOwned || death.Killer is not { } killer || killer == death.Victim) return;
        Deaths.Add(new(device.RoundOf(GameManager.Instance!.State.Round), killer.PlayerId.Id, device.Link, device.Now));
    }
}
