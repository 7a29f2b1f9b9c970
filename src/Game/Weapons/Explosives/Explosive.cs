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
public readonly record struct Blast(Explosive Explosive, Vector3 Position, PlayerManager? Owner)
{
    /// <summary>Seconds since the explosion, for a cloud that is older than this device's match.</summary>
    public float Age { get; init; }
}

/// <summary>
/// A type of explosive: thrown, launched, placed or part of the arena. This record and the explosive's row in the weapon table define all
/// of it, including inventory, key binding and icon.
/// </summary>
/// <param name="WeaponId">Weapon id, also used in messages.</param>
/// <param name="Radius">Blast radius in units. The effect decreases towards the edge.</param>
/// <param name="Effect">Applies the effect and plays its visuals and sounds. Null if there is only a <see cref="Cloud"/>.</param>
public sealed partial record Explosive(int WeaponId, float Radius, Action<World, Blast>? Effect = null)
{
    readonly float? damage;

    /// <summary>Damage at the centre, decreasing to none at the edge. Weapons take it from the weapon table.</summary>
    public float Damage
    {
        get => damage ?? WeaponTable.Instance.Get(WeaponId).DefaultParameters.Damage;
        init => damage = value;
    }

    /// <summary>Adds the cloud that stays after the explosion, or null.</summary>
    public Action<Blast>? Cloud { get; init; }

    /// <summary>How it flies, or null if it doesn't move.</summary>
    public Flight? Flight { get; init; }

    /// <summary>Inventory entry, or null if players can't carry it.</summary>
    public Consumable? Consumable { get; init; }

    /// <summary>Button that throws one directly, whichever type is selected.</summary>
    public ButtonBinding? Button { get; init; }

    /// <summary>Name of the icon.</summary>
    public string Icon => Consumable?.Icon ?? (Flight is null ? "grenade" : "rocket");

    /// <summary>Explosive for a weapon id, or null if that weapon doesn't explode.</summary>
    public static Explosive? Of(int weaponId)
    {
        foreach (var kind in all) if (kind.WeaponId == weaponId) return kind;
        return null;
    }

    /// <summary>Explosives that players carry, in the order of the inventory.</summary>
    public static IEnumerable<Explosive> Consumables => all.Where(static kind => kind.Consumable is not null);

    public void Explode(World world, Vector3 position, PlayerManager? owner)
    {
        var blast = new Blast(this, position, owner);
        Effect?.Invoke(world, blast);
        Cloud?.Invoke(blast);
    }
}

/// <summary>Flight of a projectile, which explodes on first contact.</summary>
/// <param name="Speed">Units per second.</param>
public sealed record Flight(float Speed)
{
    /// <summary>True for an arc with tumbling, false for a straight flight.</summary>
    public bool HasGravity { get; init; }

    /// <summary>Degrees above the view direction at launch.</summary>
    public float LaunchAngle { get; init; }

    /// <summary>Projectile model. Null uses the held model.</summary>
    public string? Model { get; init; }

    /// <summary>Looped sound during the flight.</summary>
    public string? Sound { get; init; }

    /// <summary>Trail effect, called in each physics step with the tail position, the direction and the distance covered.</summary>
    public Action<World, Vector3, Vector3, float>? Trail { get; init; }

    internal Mesh? MeshOf(int weaponId) => Model is null ? GunLook.Of(weaponId).Body : Resources.Load<Mesh>(Model);
}

/// <summary>Inventory entry of an item that players buy and use up: throwables and medkits.</summary>
/// <param name="Name">Singular term.</param>
/// <param name="Plural">Plural term.</param>
/// <param name="AnalyticsNames">Names of the clicks that use and buy one.</param>
/// <param name="BaseLimit">Maximum number per round, without perks.</param>
public sealed record Consumable(string Name, string Plural, string Icon, (string Used, string Bought) AnalyticsNames, Func<int> BaseLimit);
