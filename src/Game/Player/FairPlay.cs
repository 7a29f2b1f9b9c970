using System.Numerics;
using Engine;
using Game.Guns;

namespace Game.Player;

/// <summary>
/// Holds what another device says of its player against what a player can do. A bad line brings much at once, and shows people where
/// they were: that is allowed for. Whatever is beyond it is counted and forgotten.
/// </summary>
public sealed class FairPlay(PlayerManager player)
{
    /// <summary>Seconds that a bad line may bring at once. One that is silent for longer is given up.</summary>
    public const float Patience = 8;

    /// <summary>How far two people may be from where they are seen.</summary>
    const float Off = 12;

    /// <summary>Seconds in which nobody dies twice: he has to come back, and is unhurt for a moment.</summary>
    const float ShortestLife = 4;

    /// <summary>Seconds after his death in which nobody fires, or comes back.</summary>
    public const float ShortestDeath = 2;

    /// <summary>Seconds of fire that may come before he is seen in his new life.</summary>
    const float Unseen = 1;

    float fire = Patience, thrown = Patience, hands = Patience, lives = Patience, unseen = Patience;
    double filled;
    int pellets;

    public Whereabouts Whereabouts { get; } = new();

    void Fill()
    {
        float since = (float)(World.Current.RealTime - filled);
        filled = World.Current.RealTime;
        (fire, thrown) = (Math.Min(Patience, fire + since), Math.Min(Patience, thrown + since));
        (hands, lives) = (Math.Min(Patience, hands + since), Math.Min(Patience, lives + since));
    }

    /// <summary>
    /// The dead do nothing. But his first shots may overtake what shows him alive; and who comes late may find him dead and then hear of
    /// what he did before.
    /// </summary>
    bool IsSeen(float acts) => player.IsAlive() || (unseen -= acts) >= 0;

    /// <summary>One shot or blow of what he has in his hands.</summary>
    public bool Fires()
    {
        Fill();
        if (player.WeaponManager.CurrentWeapon is not { } weapon) return false;
        float takes = weapon.Parameters.FireSeconds * .9f;
        if (fire < takes || !IsSeen(takes)) return false;
        fire -= takes;
        pellets = weapon.Data.Pellets;
        return true;
    }

    /// <summary>So many pellets of his latest shot have struck somebody.</summary>
    public bool Strikes(PlayerManager target, int times)
    {
        if (times > pellets || times < 1 || player.WeaponManager.CurrentWeapon is not { } weapon) return false;
        pellets -= times;
        return Whereabouts.WasWithin(RaycastFire.ReachOf(weapon) + Off, target.FairPlay.Whereabouts);
    }

    /// <summary>He is there, or was there just now.</summary>
    public bool Reaches(Vector3 place) => Whereabouts.WasWithin(Off, place);

    /// <summary>Something leaves his hand, or what he holds.</summary>
    public bool Throws(Vector3 from, Vector3 ahead)
    {
        const float takes = .5f;
        Fill();
        if (thrown < takes || !IsSeen(takes) || MathF.Abs(ahead.Length() - 1) > .01f || !Reaches(from)) return false;
        thrown -= takes;
        return true;
    }

    /// <summary>His hands do something that one sees and hears: they reload, change the gun or begin a throw.</summary>
    public bool Moves()
    {
        const float takes = .15f;
        Fill();
        if (hands < takes) return false;
        hands -= takes;
        return true;
    }

    public bool Dies()
    {
        Fill();
        if (lives < ShortestLife) return false;
        (lives, fire, thrown, unseen) = (lives - ShortestLife, fire - ShortestDeath, thrown - ShortestDeath, Unseen);
        Whereabouts.MayAppear();
        return true;
    }
}
