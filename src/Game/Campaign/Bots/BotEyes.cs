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
    const float Far = 95, Wide = 72, Near = 5, HearsShots = 42, LookEvery = .13f, Forgets = 7;

    sealed class Memory
    {
        public required PlayerManager Who;
        public float Seen;                                        // seconds in view, up to having noticed
        public bool InView;
        public Vector3 Place;
        public double When = double.NegativeInfinity;
        public double HitMe = double.NegativeInfinity;
    }

    readonly List<Memory> memories = [];
    double nextLook;

    /// <summary>The enemy it minds now; null when there is none to mind.</summary>
    public PlayerManager? Target { get; private set; }

    /// <summary>It sees the target this moment.</summary>
    public bool SeesTarget { get; private set; }

    /// <summary>Where it last knew the target to be.</summary>
    public Vector3 LastPlace { get; private set; }

    /// <summary>In smoke nobody is seen.</summary>
    public static bool IsHidden(PlayerManager player) => player.IsOutOfSight;

    public void Forget()
    {
        memories.Clear();
        (Target, SeesTarget) = (null, false);
    }

    public void WasHitBy(PlayerManager shooter)
    {
        if (shooter == self) return;
        var memory = Of(shooter);
        (memory.HitMe, memory.When, memory.Place) = (World.Current.Time, World.Current.Time, shooter.Object.Position);
        memory.Seen = Math.Max(memory.Seen, skill.Notice * .5f);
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
        float since = LookEvery;
        nextLook = now + LookEvery * (.9 + .2 * World.Current.Random.NextDouble());
        memories.RemoveAll(static m => !m.Who.Exists());
        foreach (var other in GameManager.Instance!.Players)
        {
            if (other == self || !other.Exists() || !self.CanFire(other) || Array.IndexOf(self.EnemyTeamIds, other.PlayerId.TeamId) < 0) continue;
            var memory = Of(other);
            bool alive = other.IsAlive();
            memory.InView = alive && Sees(other);
            if (!alive) { memory.Seen = 0; memory.When = double.NegativeInfinity; continue; }
            memory.Seen = memory.InView ? Math.Min(skill.Notice, memory.Seen + since) : Math.Max(0, memory.Seen - since * .6f);
            bool heard = other.WeaponManager.Gun.Heat > .3f && Vector3.Distance(other.Object.Position, self.Object.Position) < HearsShots;
            if (memory.InView && memory.Seen >= skill.Notice || heard && !memory.InView) (memory.Place, memory.When) = (other.Object.Position, now);
        }
        Choose(now);
    }

    bool Sees(PlayerManager other)
    {
        if (IsHidden(other)) return false;
        var eye = self.Eye;
        var way = other.Chest - eye;
        float distance = way.Length();
        if (distance > Far) return false;
        if (distance > Near && MathF.Abs(Turn.Wrap(Turn.Angles(Turn.Towards(way)).Y - self.PlayerRotation.Yaw)) > Wide) return false;
        return !World.Current.Physics.Blocked(eye, other.Chest, GameLayers.Solid) || !World.Current.Physics.Blocked(eye, other.Head, GameLayers.Solid);
    }

    /// <summary>The nearest of those it sees, but it minds who hurts it and keeps to whom it fights; else whom it remembers.</summary>
    void Choose(double now)
    {
        Memory? best = null;
        float least = float.MaxValue;
        foreach (var m in memories)
        {
            if (!m.Who.IsAlive() || now - m.When > Forgets) continue;
            bool seen = m.InView && m.Seen >= skill.Notice;
            float cost = Vector3.Distance(m.Place, self.Object.Position) + (seen ? 0 : 60) + (float)(now - m.When) * 6;
            if (m.Who == Target) cost -= 10;
            if (now - m.HitMe < 2.5) cost -= 18;
            if (cost < least) (least, best) = (cost, m);
        }
        Target = best?.Who;
        SeesTarget = best is { InView: true } && best.Seen >= skill.Notice;
        if (best is not null) LastPlace = best.Place;
    }
}
