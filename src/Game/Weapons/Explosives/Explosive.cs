using System.Numerics;
using Engine;
using Engine.Drawing;
using Engine.Input;
using Game.Core.Tables;
using Game.Guns;
using Game.Player;

namespace Game.Weapons.Explosives;

/// <summary>Something goes off there.</summary>
/// <param name="Owner">Whose it was; nobody's when it belonged to the arena.</param>
public readonly record struct Blast(Explosive Kind, Vector3 Place, PlayerManager? Owner);

/// <summary>
/// A kind of thing that goes off: thrown, launched, placed or lying about. What the game must know of one stands here and in its row of
/// the weapon table; whoever throws it, counts it, shows it or binds it to a key asks here.
/// </summary>
/// <param name="WeaponId">What it is told as.</param>
/// <param name="Radius">So far it reaches, less and less.</param>
/// <param name="GoesOff">What it does then, and how that looks and sounds.</param>
public sealed partial record Explosive(int WeaponId, float Radius, Action<World, Blast> GoesOff)
{
    readonly float? harm;

    /// <summary>In the middle; none is left at the edge. Weapons have it from their table.</summary>
    public float Damage
    {
        get => harm ?? WeaponUpgradeDataHolder.Instance.GetWeaponUpgradeDataOf(WeaponId).DefaultParameters.Damage;
        init => harm = value;
    }

    /// <summary>Null for what stays where it is.</summary>
    public Flight? Flight { get; init; }

    /// <summary>Null for what nobody carries in his pockets.</summary>
    public Stock? Stock { get; init; }

    /// <summary>Throws one of the stock at once, whichever is chosen.</summary>
    public ButtonBinding? Button { get; init; }

    /// <summary>The picture that stands for it.</summary>
    public string Sign => Stock?.Icon ?? (Flight is null ? "grenade" : "rocket");

    /// <summary>Null for a weapon that doesn't go off.</summary>
    public static Explosive? Of(int weaponId)
    {
        foreach (var kind in all) if (kind.WeaponId == weaponId) return kind;
        return null;
    }

    /// <summary>What a player has some of, in the order in which he is offered it.</summary>
    public static IEnumerable<Explosive> Stocked => all.Where(static kind => kind.Stock is not null);

    public void GoOff(World world, Vector3 place, PlayerManager? owner) => GoesOff(world, new(this, place, owner));
}

/// <summary>How something gets to where it goes off: at the first thing that it touches.</summary>
/// <param name="Speed">Units a second.</param>
public sealed record Flight(float Speed)
{
    /// <summary>It falls and tumbles; else it flies straight, its point ahead.</summary>
    public bool Falls { get; init; }

    /// <summary>It leaves so many degrees above where one looks.</summary>
    public float Raised { get; init; }

    /// <summary>What is seen flying; null is the thing itself, as one holds it.</summary>
    public string? Look { get; init; }

    /// <summary>Heard as long as it flies.</summary>
    public string? Sound { get; init; }

    /// <summary>Left behind in each physics step: its tail, and the way ahead.</summary>
    public Action<World, Vector3, Vector3>? Trail { get; init; }

    internal Mesh? MeshOf(int weaponId) => Look is null ? GunLook.Of(weaponId).Body : Resources.Load<Mesh>(Look);
}

/// <summary>What a player buys of a kind, finds in crates and uses up: all that is thrown, and medkits.</summary>
/// <param name="Name">The term for one of them.</param>
/// <param name="Many">The term for several.</param>
/// <param name="Allowed">How many a round allows.</param>
/// <param name="Perk">Allows more of it to the character that has it.</param>
public sealed record Stock(string Name, string Many, string Icon, Func<int> Allowed, CrateGiftItem Gift, ItemFunction Perk);
