using System.Numerics;
using Engine;
using Engine.Navigation;
using Game.Player;

namespace Game.Campaign.Bots;

/// <summary>Takes a bot where it wants to go, by the same steps that a person's stick would make.</summary>
sealed class BotLegs(PlayerManager self)
{
    const float Near = 1.1f, StuckAfter = .7f;

    readonly List<Waypoint> path = new(64);
    int next;
    float still, sidestep;
    Vector3 lastPlace;

    public bool OnTheWay => next < path.Count;

    /// <summary>It could not get on and has given up its way.</summary>
    public bool GaveUp { get; private set; }

    public bool GoTo(Vector3 place)
    {
        GaveUp = false;
        next = 1;
        still = 0;
        if (World.Current.Navigation.FindPath(self.Object.Position, place, path)) return true;
        path.Clear();
        return false;
    }

    public void Stop() => path.Clear();

    /// <summary>Along the ground, where the way leads now; nothing when it has arrived.</summary>
    public Vector3 Direction(out bool jump)
    {
        jump = false;
        var feet = self.Object.Position;
        while (next < path.Count && Flat(path[next].Position - feet).Length() < Near && MathF.Abs(path[next].Position.Y - feet.Y) < 2.2f) next++;
        if (!OnTheWay) { path.Clear(); return default; }
        float time = World.Current.FrameTime;
        bool slow = Flat(feet - lastPlace).Length() < 1.2f * time;
        lastPlace = feet;
        still = slow ? still + time : Math.Max(0, still - 2 * time);
        if (still > StuckAfter) { jump = true; sidestep = .45f; }
        if (still > StuckAfter * 3) { GaveUp = true; path.Clear(); still = 0; return default; }
        var ahead = Vector3.Normalize(Flat(path[next].Position - feet) + new Vector3(1e-6f, 0, 0));
        if (sidestep <= 0) return ahead;
        sidestep -= time;
        return Vector3.Normalize(ahead + new Vector3(ahead.Z, 0, -ahead.X) * 1.4f);                        // everybody gives way to the right
    }

    static Vector3 Flat(Vector3 v) => v with { Y = 0 };

    /// <summary>The stick that leads that way, whatever the body looks at.</summary>
    public Vector2 Towards(Vector3 direction) => new(Vector3.Dot(direction, self.Object.Right), Vector3.Dot(direction, self.Object.Forward));
}
