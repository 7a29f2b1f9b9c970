using System.Numerics;
using Engine;
using Game.Core;
using Game.Match;
using Game.Player;

namespace Game.Campaign.Bots;

/// <summary>
/// What a bot knows of its enemies: whom it sees after a human moment, where it last saw or heard them, who has hit it.
/// It is never told more than eyes and ears would.
/// </summary>
sealed class BotEyes(PlayerManager self, BotSkill skill)
{
    const float Far = 95, Wide = 68, Near = 5, HearsShots = 38, LookEvery = .13f, Forgets = 6;

    sealed class Memory
    {
        public required PlayerManager Who;

        /// <summary>How much of the time is over that it takes to notice him.</summary>
        public float Seen;
        public bool InView;
        public Vector3 Place;
        public double When = double.NegativeInfinity, HitMe = double.NegativeInfinity;
    }

    readonly List<Memory> memories = [];
    double nextLook;

    /// <summary>The enemy it minds now; null when there is none to mind.</summary>
    public PlayerManager? Target { get; private set; }

    /// <summary>It sees the target this moment.</summary>
    public bool SeesTarget { get; private set; }

    /// <summary>Where it last knew the target to be.</summary>
    public Vector3 LastPlace { get; private set; }

    public void Forget()
    {
        memories.Clear();
        (Target, SeesTarget) = (null, false);
    }

    public void WasHitBy(PlayerManager shooter)
    {
        if (shooter == self) return;
        var memory = Of(shooter);
        memory.HitMe = World.Current.Time;
        memory.Seen = Math.Max(memory.Seen, .5f);
        if (!memory.InView) Guess(memory);
    }

    Memory Of(PlayerManager who)
    {
        foreach (var m in memories) if (m.Who == who) return m;
        var made = new Memory { Who = who };
        memories.Add(made);
        return made;
    }

    public void Look()
    {
        double now = World.Current.Time;
        if (now < nextLook) return;
        nextLook = now + LookEvery * (.9 + .2 * World.Current.Random.NextDouble());
        memories.RemoveAll(static m => !m.Who.Exists());
        foreach (var other in GameManager.Instance!.Players)
            if (other != self && other.Exists() && IsEnemy(other)) Look(Of(other), now);
        Choose(now);
    }

    bool IsEnemy(PlayerManager other) => self.CanFire(other) && Array.IndexOf(self.EnemyTeamIds, other.PlayerId.TeamId) >= 0;

    void Look(Memory memory, double now)
    {
        var other = memory.Who;
        if (!other.IsAlive())
        {
            (memory.Seen, memory.InView, memory.When) = (0, false, double.NegativeInfinity);
            return;
        }
        float clarity = Clarity(other);
        memory.InView = clarity > 0;
        if (!memory.InView) memory.Seen = Math.Max(0, memory.Seen - LookEvery * .5f);
        else memory.Seen = Math.Min(1, memory.Seen + LookEvery * clarity / skill.Notice);
        if (memory.Seen >= 1) (memory.Place, memory.When) = (other.Object.Position, now);
        else if (now - memory.When > 1 && Hears(other)) Guess(memory);
    }

    bool Hears(PlayerManager other) =>
        other.WeaponManager.Gun.Heat > .3f && Vector3.Distance(other.Object.Position, self.Object.Position) < HearsShots;

    /// <summary>A noise or a hit tells about where he is, not exactly.</summary>
    void Guess(Memory memory)
    {
        var random = World.Current.Random;
        float off = Vector3.Distance(memory.Who.Object.Position, self.Object.Position) * .25f;
        memory.Place = memory.Who.Object.Position + new Vector3(random.NextSingle() - .5f, 0, random.NextSingle() - .5f) * off;
        memory.When = World.Current.Time;
    }

    /// <summary>0 for one it cannot see; else how quickly he catches the eye: less far away, aside, low or standing still.</summary>
    float Clarity(PlayerManager other)
    {
        if (other.IsOutOfSight) return 0;                         // in smoke nobody is seen
        var eye = self.Eye;
        var way = other.Chest - eye;
        float distance = way.Length(), aside = MathF.Abs(Turn.Wrap(Turn.Angles(Turn.Towards(way)).Y - self.PlayerRotation.Yaw));
        if (distance > Far || distance > Near && aside > Wide) return 0;
        var physics = World.Current.Physics;
        if (physics.Blocked(eye, other.Chest, GameLayers.Solid) && physics.Blocked(eye, other.Head, GameLayers.Solid)) return 0;
        float clarity = (1 - .5f * Math.Min(1, aside / Wide)) / (.35f + distance / 26);
        if (other.PlayerController.IsCrouching) clarity *= .65f;
        return other.Mover.Velocity.LengthSquared() < 1 ? clarity * .8f : clarity;
    }

    /// <summary>
    /// The nearest of those it sees, but it minds who hurts it and keeps to whom it fights; else whom it remembers. Whom others
    /// fight already it rather leaves to them, so that nobody has all against him.
    /// </summary>
    void Choose(double now)
    {
        Memory? best = null;
        float least = float.MaxValue;
        foreach (var m in memories)
        {
            if (!m.Who.IsAlive() || now - m.When > Forgets) continue;
            float distance = Vector3.Distance(m.Place, self.Object.Position);
            bool hurts = now - m.HitMe < 2.5;
            float cost = distance + (m.InView && m.Seen >= 1 ? 0 : 50) + (float)(now - m.When) * 6 + 13 * OthersWhoMind(m.Who);
            if (distance > skill.Range && !hurts) cost += 30;
            if (m.Who == Target) cost -= 10;
            if (hurts) cost -= 18;
            if (cost < least) (least, best) = (cost, m);
        }
        Target = best?.Who;
        SeesTarget = best is { InView: true, Seen: >= 1 };
        if (best is not null) LastPlace = best.Place;
    }

    int OthersWhoMind(PlayerManager who)
    {
        int count = 0;
        foreach (var other in GameManager.Instance!.Players)
            if (other != self && other.Exists() && other.Find<BotBrain>() is { } brain && brain.Target == who) count++;
        return count;
    }
}
