using Engine.Drawing;
using Engine.Interface;
using Game.Core.Tables;
using Game.Interface;
using Game.Services;

namespace Game.Menu.Friends;

/// <summary>Round pictures of players: the face of their fighter, or their initial if the server doesn't know it.</summary>
static class Avatar
{
    const float Size = 38;
    static readonly uint[] colours = [0xf0513d, 0x4a90ff, 0xf5c842, 0x4fbf5a, 0xef7fb4, 0xf0962a, 0x9d7bf0, 0x39c2bd];

    public static Element Of(Friend friend, float size = Size) =>
        Of(friend.Name, friend.Outfit, friend.IsOnline, size).With(
            new Box(new(friend.IsOnline ? Theme.Teal : Theme.FaintText, 0, 6, Colour.Hex(0x0a1730), 2)).At(1, 1, 2, 2, 12, 12));

    /// <summary>The background colour is derived from the name.</summary>
    public static Element Of(string name, Outfit? outfit, bool isOnline = true, float size = Size)
    {
        int sum = 0;
        foreach (char letter in name) sum += letter;
        uint colour = isOnline ? Colour.Hex(colours[sum % colours.Length]) : Theme.FaintText;
        return MenuUi.Avatar(name == "" ? "?" : name, colour, size, outfit is { } worn ? Portrait.FaceOf(worn) : null);
    }
}
