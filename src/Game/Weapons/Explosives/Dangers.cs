using System.Numerics;
using Engine;
using Game.Player;

namespace Game.Weapons.Explosives;

/// <summary>Area that players should leave.</summary>
/// <param name="Until">Time at which the danger ends at the latest.</param>
/// <param name="Owner">Player who caused it, or null for arena hazards.</param>
public readonly record struct Danger(Explosive Explosive, Vector3 Position, float Radius, double Until, PlayerManager? Owner)
{
    /// <summary>
    /// True for a cloud that stays. Unlike an explosion, it doesn't hurt its owner in team matches, and nobody after the owner has left.
    /// </summary>
    public bool IsCloud { get; init; }

    /// <summary>False for the explosives of team-mates.</summary>
    public bool Threatens(PlayerManager player) =>
        Owner.Exists() ? Owner.IsOpponentOf(player) || Owner == player && !IsCloud : !IsCloud;
}

/// <summary>Explosions about to happen and lasting damage areas. The HUD warns of them, and bots avoid them.</summary>
public static class Dangers
{
    static readonly PerWorld<List<Danger>> dangers = new(static () => new(32));

    public static List<Danger> Current
    {
        get
        {
            double now = World.Current.Time;
            var list = dangers.Value;
            for (int i = list.Count - 1; i >= 0; i--) if (list[i].Until < now) list.RemoveAt(i);
            return list;
        }
    }

    internal static Danger Add(Explosive kind, Vector3 position, float seconds, PlayerManager? owner, bool isCloud = false)
    {
        var danger = new Danger(kind, position, kind.Radius, World.Current.Time + seconds, owner) { IsCloud = isCloud };
        Current.Add(danger);
        return danger;
    }

    /// <summary>Removes a danger before its time.</summary>
    internal static void Remove(in Danger danger) => Current.Remove(danger);

    /// <summary>Removes all dangers at the start of a round.</summary>
    internal static void Clear() => dangers.Value.Clear();

    /// <summary>Nearest danger that would hurt a player at a position.</summary>
    public static Danger? Nearest(Vector3 position, PlayerManager player)
    {
        Danger? nearest = null;
        float nearestDistance = 0;
        foreach (var danger in Current)
        {
            float distance = Vector3.Distance(danger.Position, position) - danger.Radius;
            if (distance < nearestDistance && danger.Threatens(player)) (nearestDistance, nearest) = (distance, danger);
        }
        return nearest;
    }
}
