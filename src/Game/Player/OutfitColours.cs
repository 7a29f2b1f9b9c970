using System.Numerics;
using Game.Core;
using Game.Core.Tables;

namespace Game.Player;

/// <summary>Colours that tell the players in a room apart.</summary>
public static class OutfitColours
{
    /// <summary>
    /// Colour of the player on a seat: their outfit's own, or a free one if somebody on an earlier seat wears the same outfit.
    /// </summary>
    /// <param name="outfits">Outfits by seat, null for free seats. Those of bots may follow.</param>
    public static Vector3 Of(int seat, ReadOnlySpan<Outfit?> outfits)
    {
        var taken = new List<Vector3>();
        foreach (var outfit in outfits[..SeatColours.Count]) if (outfit is { } worn) taken.Add(CharacterLook.Of(worn).Colour);
        var colour = Vector3.One;
        for (int i = 0; i <= seat; i++)
        {
            if (outfits[i] is not { } outfit) continue;
            colour = CharacterLook.Of(outfit).Colour;
            if (!outfits[..i].Contains(outfit)) continue;
            colour = SeatColours.FreeColour(i, taken);
            taken.Add(colour);
        }
        return colour;
    }
}
