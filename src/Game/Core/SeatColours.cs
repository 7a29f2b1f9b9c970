using System.Numerics;
using Engine.Drawing;

namespace Game.Core;

/// <summary>Colours of the eight slots in a room, for players who would otherwise look like another one.</summary>
public static class SeatColours
{
    static readonly uint[] all = [Colour.Hex(0xff5a4a), Colour.Hex(0xff8ac8), Colour.Hex(0xffa040), Colour.Hex(0xffe04a),
        Colour.Hex(0x4a8cff), Colour.Hex(0x5ad0ff), Colour.Hex(0xb8f04a), Colour.Hex(0x3fc468)];

    public static uint Of(int place) => all[place & 7];

    /// <summary>Colour of a slot, or white if it is nearly the same as the player's own colour.</summary>
    public static Vector3 InPlaceOf(Vector3 own, int place)
    {
        const float tellsApart = .35f;
        var colour = Colour.Linear(Of(place));
        return Vector3.Distance(colour, own) < tellsApart ? Colour.Linear(Colour.White) : colour;
    }
}
