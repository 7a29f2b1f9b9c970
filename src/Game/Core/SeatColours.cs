using System.Numerics;
using Engine.Drawing;

namespace Game.Core;

/// <summary>Colours of the eight seats in a room, for players whose outfit another player already wears.</summary>
public static class SeatColours
{
    static readonly uint[] all = [Colour.Hex(0xff5a4a), Colour.Hex(0xff8ac8), Colour.Hex(0xffa040), Colour.Hex(0xffe04a),
        Colour.Hex(0x4a8cff), Colour.Hex(0x5ad0ff), Colour.Hex(0xb8f04a), Colour.Hex(0x3fc468)];

    public const int Count = 8;

    public static uint Of(int seat) => all[seat & 7];

    /// <summary>Colour of a seat, or of the next one if another player already has nearly the same. White if all are taken.</summary>
    public static Vector3 FreeColour(int seat, List<Vector3> taken)
    {
        const float minDifference = .35f;
        for (int i = 0; i < all.Length; i++)
        {
            var colour = Colour.Linear(Of(seat + i));
            if (!taken.Exists(other => Vector3.Distance(colour, other) < minDifference)) return colour;
        }
        return Colour.Linear(Colour.White);
    }
}
