namespace Game.Core.Saved;

/// <summary>A gun that the player has chosen, or that a mission needs.</summary>
public readonly record struct CarriedGun(int Id, bool IsForMission = false);

/// <summary>The player's primary or secondary gun, and those to return to when a rental or a mission ends.</summary>
public sealed class GunSlot(int first)
{
    /// <summary>Gun of new players. Earlier versions stored the one to return to after a rental here.</summary>
    public int First { get; set; } = first;

    /// <summary>Guns in the order in which they were chosen. The last one is equipped, until it is removed.</summary>
    public List<CarriedGun> Guns { get; set; } = [];
    public int Equipped => Guns.Count > 0 ? Guns[^1].Id : First;

    internal void Equip(CarriedGun gun)
    {
        Guns.Remove(gun);
        Guns.Add(gun);
    }
}
