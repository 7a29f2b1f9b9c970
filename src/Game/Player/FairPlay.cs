using System.Numerics;
using Engine;
using Game.Guns;
using Game.Match;

namespace Game.Player;

/// <summary>
/// Holds what another device says of its player against what a player can do. A bad line brings much at once, and shows people where
/// they were: that is allowed for. Whatever is beyond it is counted and forgotten.
/// </summary>
public sealed class FairPlay(PlayerManager player)
{
    /// <summary>Seconds of fire, and of throwing, that a bad line may bring at once.</summary>
    const float Patience = 3;

    /// <summary>How far two people may be from where they are seen.</summary>
    const float Off = 12;

    /// <summary>Nobody dies so soon again: he has to come back, and is unhurt for a moment.</summary>
    const float ShortestLife = 2;

    float fire = Patience, thrown = Patience, hands = Patience;
    double filled, diesAgainAt;
    int pellets;

    bool MayAct => player.IsAlive() && GameManager.Instance is { IsBetweenRounds: false };

    void Fill()
    {
        float since = (float)(World.Current.RealTime - filled);
        filled = World.Current.RealTime;
        (fire, thrown, hands) = (Math.Min(Patience, fire + since), Math.Min(Patience, thrown + since), Math.Min(Patience, hands + since));
    }

    /// <summary>One shot or blow of what he has in his hands.</summary>
    public bool Fires()
    {
        Fill();
        if (player.WeaponManager.CurrentWeapon is not { } weapon || !MayAct) return false;
        float takes = weapon.Parameters.FireSeconds * .9f;
        if (fire < takes) return false;
        fire -= takes;
        pellets = weapon.Data.Pellets;
        return true;
    }

    /// <summary>So many pellets of his latest shot have struck somebody.</summary>
    public bool Strikes(int targetId, int times)
    {
        if (times > pellets || times < 1 || player.WeaponManager.CurrentWeapon is not { } weapon
            || GameManager.Instance?.GetPlayerOfId(targetId) is not { } target) return false;
        pellets -= times;
        return Reaches(target.Object.Position, RaycastFire.ReachOf(weapon));
    }

    public bool Reaches(Vector3 place, float reach = 0) => Vector3.Distance(player.Object.Position, place) <= reach + Off;

    /// <summary>Something leaves his hand, or what he holds.</summary>
    public bool Throws(Vector3 from, Vector3 ahead)
    {
        const float takes = .5f;
        Fill();
        if (!MayAct || thrown < takes || MathF.Abs(ahead.Length() - 1) > .01f || !Reaches(from)) return false;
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
        if (World.Current.RealTime < diesAgainAt) return false;
        diesAgainAt = World.Current.RealTime + ShortestLife;
        return true;
    }
}
