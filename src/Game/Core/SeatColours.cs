using System.Numerics;
using Engine.Drawing;

namespace Game.Core;

/// <summary>Colours of the eight seats in a room, for players whose outfit another player already wears.</summary>
public static class SeatColours
{
    static readonly uint[] all = [Colour.Hex(0xff5a4a), Colour.Hex(0xff8ac8), Colour.Hex(0xffa040), Colour.Hex(0xffe04a),
        Colour.Hex(0x4a8cff), Colour.Hex(0x5ad0ff), Colour.Hex(0xb8f04a), Colour.Hex(0x3fc468)];

    public static uint Of(int seat) => all[seat & 7];

    /// <summary>Colour of a seat, or white if it is nearly the same as the player's own colour.</summary>
    public static Vector3 InPlaceOf(Vector3 own, int seat)
    {
        const float minDifference = .35f;
        var colour = Colour.Linear(Of(seat));
        return Vector3.Distance(colour, own) < minDifference ? Colour.Linear(Colour.White) : colour;
    }
}
