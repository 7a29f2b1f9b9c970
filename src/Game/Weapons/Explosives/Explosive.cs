using System.Numerics;
using Engine;
using Engine.Drawing;
using Engine.Input;
using Game.Core.Tables;
using Game.Player;
using Game.Weapons.Guns;

namespace Game.Weapons.Explosives;

/// <summary>A single explosion.</summary>
/// <param name="Owner">Player who caused it, or null for arena hazards.</param>
public readonly record struct Blast(Explosive Kind, Vector3 Place, PlayerManager? Owner);

/// <summary>
/// A type of explosive: thrown, launched, placed or part of the arena. This record and the explosive's row in the weapon table define all
/// of it, including inventory, key binding and icon.
/// </summary>
/// <param name="WeaponId">Weapon id, also used in messages.</param>
/// <param name="Radius">Blast radius in units. The effect decreases towards the edge.</param>
/// <param name="GoesOff">Applies the effect and plays its visuals and sounds.</param>
public sealed partial record Explosive(int WeaponId, float Radius, Action<World, Blast> GoesOff)
{
    readonly float? harm;

    /// <summary>Damage at the centre, decreasing to none at the edge. Weapons take it from the weapon table.</summary>
    public float Damage
    {
        get => harm ?? WeaponTable.Instance.GetWeaponUpgradeDataOf(WeaponId).DefaultParameters.Damage;
        init => harm = value;
    }

    /// <summary>How it flies, or null if it doesn't move.</summary>
    public Flight? Flight { get; init; }

    /// <summary>Inventory entry, or null if players can't carry it.</summary>
    public Stock? Stock { get; init; }

    /// <summary>Button that throws one directly, whichever type is selected.</summary>
    public ButtonBinding? Button { get; init; }

    /// <summary>Name of the icon.</summary>
    public string Icon => Stock?.Icon ?? (Flight is null ? "grenade" : "rocket");

    /// <summary>Explosive for a weapon id, or null if that weapon doesn't explode.</summary>
    public static Explosive? Of(int weaponId)
    {
        foreach (var kind in all) if (kind.WeaponId == weaponId) return kind;
        return null;
    }

    /// <summary>Explosives that players carry, in the order of the inventory.</summary>
    public static IEnumerable<Explosive> Stocked => all.Where(static kind => kind.Stock is not null);

    public void Explode(World world, Vector3 place, PlayerManager? owner) => GoesOff(world, new(this, place, owner));
}

/// <summary>Flight of a projectile, which explodes on first contact.</summary>
/// <param name="Speed">Units per second.</param>
public sealed record Flight(float Speed)
{
    /// <summary>True for an arc with tumbling, false for a straight flight.</summary>
    public bool Falls { get; init; }

    /// <summary>Degrees above the view direction at launch.</summary>
    public float LaunchAngle { get; init; }

    /// <summary>Projectile model. Null uses the held model.</summary>
    public string? Look { get; init; }

    /// <summary>Looped sound during the flight.</summary>
    public string? Sound { get; init; }

    /// <summary>Trail effect, called in each physics step with the tail position and the direction.</summary>
    public Action<World, Vector3, Vector3>? Trail { get; init; }

    internal Mesh? MeshOf(int weaponId) => Look is null ? GunLook.Of(weaponId).Body : Resources.Load<Mesh>(Look);
}

/// <summary>Inventory entry of an item that players buy, find in crates and use up: throwables and medkits.</summary>
/// <param name="Name">Singular term.</param>
/// <param name="Many">Plural term.</param>
/// <param name="Allowed">Maximum number per round.</param>
/// <param name="Perk">Perk that raises the limit.</param>
public sealed record Stock(string Name, string Many, string Icon, Func<int> Allowed, CrateGiftItem Gift, ItemFunction Perk);
