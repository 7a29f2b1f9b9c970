namespace Game.Core.Saved;

/// <summary>The player's primary or secondary gun, and their own ones to equip again after a rental or a mission.</summary>
/// <param name="first">Gun of new players, which they always own.</param>
public sealed class GunSlot(int first)
{
    public int First { get; } = first;
    public int Equipped { get; set; } = first;
    public int LastOwned { get; set; } = first;
    public int? BeforeMission { get; set; }

    /// <summary>Equips a gun that the player has chosen.</summary>
    internal void Equip(int gun, bool isRented)
    {
        (Equipped, BeforeMission) = (gun, null);
        if (!isRented) LastOwned = gun;
    }
}
