using System.Numerics;
using Engine;

namespace Game.Weapons.Explosives;

/// <summary>Somewhere that one had better leave.</summary>
/// <param name="Until">When it is over.</param>
public readonly record struct Danger(Explosive Kind, Vector3 Place, float Radius, double Until);

/// <summary>What is about to go off, and what goes on hurting: so that the screen can warn, and bots run as people would.</summary>
public static class Dangers
{
    static readonly PerWorld<List<Danger>> all = new(static () => new(32));

    public static List<Danger> Now
    {
        get
        {
            double now = World.Current.Time;
            var list = all.Value;
            for (int i = list.Count - 1; i >= 0; i--) if (list[i].Until < now) list.RemoveAt(i);
            return list;
        }
    }

    internal static void Tell(Explosive kind, Vector3 place, float seconds) =>
        Now.Add(new(kind, place, kind.Radius, World.Current.Time + seconds));

    /// <summary>A new round begins with none.</summary>
    internal static void Forget() => all.Value.Clear();

    /// <summary>The nearest one that reaches this place.</summary>
    public static Danger? At(Vector3 place, float beyond = 0)
    {
        Danger? nearest = null;
        float least = float.MaxValue;
        foreach (var danger in Now)
        {
            float away = Vector3.Distance(danger.Place, place) - danger.Radius;
            if (away < beyond && away < least) (least, nearest) = (away, danger);
        }
        return nearest;
    }
}
