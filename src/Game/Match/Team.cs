using System.Numerics;
using Engine;
using Game.Core;
using Game.Player;

namespace Game.Match;

/// <summary>Draws places from a fixed set: each once before any comes again.</summary>
public sealed class SpawnPoints(Vector3[] points)
{
    readonly List<int> used = [];

    public int Count => points.Length;

    public Vector3 this[int index] => points.Length == 0 ? default : points[Math.Clamp(index, 0, points.Length - 1)];

    public void Forget() => used.Clear();

    public int Next(Random random)
    {
        if (points.Length == 0) return 0;
        if (used.Count >= points.Length) used.Clear();
        int index;
        do index = random.Next(points.Length); while (used.Contains(index));
        used.Add(index);
        return index;
    }

    /// <summary>One that is away from everybody; after as many tries as there are points, any.</summary>
    public int Away(Random random, IReadOnlyCollection<PlayerManager> players)
    {
        int index = random.Next(Math.Max(1, points.Length));
        for (int tries = 0; tries <= points.Length; tries++)
        {
            bool free = true;
            foreach (var player in players)
                if (player.Exists() && Vector3.Distance(player.Object.Position, this[index]) < UpdateChecker.SpawnDistance) free = false;
            if (free) return index;
            index = random.Next(Math.Max(1, points.Length));
        }
        return index;
    }
}

/// <summary>One of the two sides of team death match; in death match the first holds everybody.</summary>
public sealed class Team(int id, int enemyId, SpawnPoints spawns)
{
    readonly List<PlayerManager> players = [];

    public int TeamId => id;
    public int[] EnemyTeamIds { get; } = [enemyId];
    public SpawnPoints Spawns => spawns;
    public IReadOnlyList<PlayerManager> PlayerList => players;
    public bool HoldsLocalPlayer { get; private set; }

    /// <summary>Kills of its players since the round began. Who leaves takes his with him.</summary>
    public int TeamScore
    {
        get
        {
            int sum = 0;
            foreach (var p in players) if (p.Exists()) sum += p.PlayerMissionProgress.NoOfKills;
            return sum;
        }
    }

    public void RegisterPlayer(PlayerManager player)
    {
        if (players.Contains(player)) return;
        players.Add(player);
        if (player.PlayerId.IsLocalPlayer())
        {
            HoldsLocalPlayer = true;
            foreach (var mate in players) mate.MarkAsLocalTeammate();
        }
        else if (HoldsLocalPlayer) player.MarkAsLocalTeammate();
        player.PlayerId.TeamId = id;
        player.OnTeamAssigned(EnemyTeamIds);
    }

    public void UnRegisterPlayer(PlayerManager player) => players.Remove(player);
}
