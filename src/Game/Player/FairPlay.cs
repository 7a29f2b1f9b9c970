using System.Numerics;
using System.Runtime.InteropServices;
using Engine;
using Game.Core.Messages;
using Game.Match;
using Game.Player.Movement;
using Game.Weapons.Explosives;
using Game.Weapons.Guns;

namespace Game.Player;

/// <summary>
/// Validates what another device claims about its player. Each claim comes with a reliable movement sample, so this device knows where
/// the player was, when, and that they were alive. Each method rejects the message that is being received if it returns false.
/// </summary>
public sealed class FairPlay(PlayerManager player, MessageChannel channel)
{
    /// <summary>
    /// Seconds of delayed messages accepted after a connection interruption. Peers that are silent for longer are disconnected.
    /// </summary>
    public const float MaxInterruption = 8;

    /// <summary>
    /// Maximum distance, in units, between a player and what they touch, and between a target's actual position and where the attacker saw
    /// it.
    /// </summary>
    const float MaxReach = 7, MaxLagDistance = 12;

    /// <summary>Minimum seconds between two hand actions, and between two deaths.</summary>
    const float HandActionInterval = .15f, DeathInterval = 4;

    /// <summary>Average seconds between two barrels that a player shoots, and seconds by which some can explode earlier.</summary>
    const float BarrelInterval = 1, MaxBarrelsEarly = 2;

    /// <summary>
    /// Fraction of the interval that is enforced, and seconds by which a single action may be early. After a stall, one action can be late
    /// by the longest frame, and the next one makes up for as much.
    /// </summary>
    const float EnforcedShare = .9f, MaxEarly = .5f;

    /// <summary>Throwables of one kind that perks and crates can add to the limit per round.</summary>
    const int MaxExtraThrows = 20;

    readonly Dictionary<int, double> nextShots = [], nextThrows = [];
    readonly Dictionary<(int Round, int ExplosiveId), int> thrown = [];
    double nextHandAction, nextDeath, nextBarrel;

    public MovementValidator MovementValidator { get; } = new();

    bool Reject(string reason)
    {
        channel.Reject(reason);
        return false;
    }

    /// <summary>Rate limiter: one action per interval on average, with a limited burst.</summary>
    static bool IsWithinRate(ref double nextAllowed, double time, float interval, float maxEarly)
    {
        if (time < nextAllowed - maxEarly) return false;
        nextAllowed = Math.Max(nextAllowed, time) + interval;
        return true;
    }

    /// <summary>Validates a shot, or the hit of a melee attack.</summary>
    /// <param name="interval">Seconds between two shots of the weapon.</param>
    public bool AllowsShot(int weaponId, float interval)
    {
        if (!player.IsAlive()) return Reject("dead");
        ref double nextAllowed = ref CollectionsMarshal.GetValueRefOrAddDefault(nextShots, weaponId, out _);
        return IsWithinRate(ref nextAllowed, MovementValidator.Time, interval * EnforcedShare, MaxEarly)
            || Reject($"faster than the weapon (weapon {weaponId}, {nextAllowed - MovementValidator.Time:0.00} s early)");
    }

    /// <summary>Validates that the target was in weapon range, wherever the attacker saw it.</summary>
    public bool AllowsHit(float range, PlayerManager target) =>
        target.FairPlay.MovementValidator.WasWithin(range + MaxLagDistance, player.Movement.ConfirmedPosition)
        || Reject("target out of range");

    /// <summary>Validates that a projectile can have hit the target at a position, wherever the attacker saw them.</summary>
    public bool AllowsDirectHit(PlayerManager target, Vector3 position) =>
        target.FairPlay.MovementValidator.WasWithin(MaxLagDistance, position) || Reject("target out of range");

    /// <summary>Validates that a position is within the player's reach.</summary>
    /// <param name="maxHeight">Maximum difference in height, for objects that can't be reached through a floor.</param>
    public bool AllowsReaching(Vector3 position, float maxHeight = MaxReach)
    {
        var offset = position - player.Movement.ConfirmedPosition;
        return player.IsOwned || !MovementValidator.HasReliableSample || offset.Length() <= MaxReach && MathF.Abs(offset.Y) <= maxHeight
            || Reject($"out of reach ({offset.Length():0.0} units)");
    }

    /// <summary>Validates that a shot of the player has exploded a barrel: in range of the weapon, and not many barrels at once.</summary>
    public bool AllowsExplodingBarrel(Vector3 position)
    {
        float range = player.WeaponManager.CurrentWeapon is { } weapon ? RaycastFire.MaxRangeOf(weapon) : 0;
        if (Vector3.Distance(position, player.Movement.ConfirmedPosition) > range + MaxReach) return Reject("barrel out of range");
        return IsWithinRate(ref nextBarrel, MovementValidator.Time, BarrelInterval, MaxBarrelsEarly) || Reject("too many barrels");
    }

    /// <summary>Validates a grenade throw or rocket launch.</summary>
    /// <param name="interval">Minimum seconds until the next one of that kind.</param>
    public bool AllowsThrow(int explosiveId, float interval, Vector3 origin, Vector3 direction)
    {
        if (!player.IsAlive()) return Reject("dead");
        return MathF.Abs(direction.Length() - 1) > .01f ? Reject("not a direction") : AllowsPlacing(explosiveId, interval, origin);
    }

    /// <summary>Validates that a person can have another throwable in this round. Bots don't run out of them.</summary>
    public bool AllowsUsing(int explosiveId, Consumable kind)
    {
        if (player.IsBot) return true;
        int round = GameManager.Instance?.State.Round ?? 0;
        ref int count = ref CollectionsMarshal.GetValueRefOrAddDefault(thrown, (round, explosiveId), out _);
        return ++count <= kind.BaseLimit() + MaxExtraThrows || Reject("more than a player can carry");
    }

    /// <summary>Validates how often an explosive starts, and where: also where the player was when they began to throw.</summary>
    /// <inheritdoc cref="AllowsThrow"/>
    public bool AllowsPlacing(int explosiveId, float interval, Vector3 origin)
    {
        ref double nextAllowed = ref CollectionsMarshal.GetValueRefOrAddDefault(nextThrows, explosiveId, out _);
        if (!IsWithinRate(ref nextAllowed, MovementValidator.Time, interval * EnforcedShare, MaxEarly)) return Reject("too often");
        return MovementValidator.WasWithin(MaxReach, origin) || Reject("out of reach");
    }

    /// <summary>Validates a visible hand action: reload, weapon switch, or the start of a throw or melee attack.</summary>
    public bool AllowsHandAction() =>
        IsWithinRate(ref nextHandAction, World.Current.RealTime, HandActionInterval, MaxInterruption) || Reject("too often");

    public bool AllowsDeath()
    {
        if (!IsWithinRate(ref nextDeath, MovementValidator.Time, DeathInterval, MaxInterruption)) return Reject("died just now");
        MovementValidator.ExpectNewLife();
        return true;
    }
}
