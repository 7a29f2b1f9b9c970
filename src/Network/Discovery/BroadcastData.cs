using System.Buffers.Binary;
using System.Globalization;
using System.Text;

namespace Network.Discovery;

/// <summary>Announcement of a game on the local network, broadcast once a second.</summary>
public sealed record BroadcastData(string GameName, int MaxPlayers, string GameMode, string ArenaName, int AvailablePlayerCount,
    int JoinedPlayerCount)
{
    const int Key = 2222, Version = 1, SubVersion = 1, Header = 12, LongestName = 40;
    public const int LongestDatagram = 1024;

    /// <summary>Port of the announcements, and of the game itself unless another program uses it.</summary>
    public const int Port = 47777, GamePort = Port + 1;

    /// <summary>The last announcement of a game, after its host has left.</summary>
    public static readonly BroadcastData Ended = new("", 0, "", "", 0, 0);

    /// <summary>Commas in the name are replaced, since they separate the fields.</summary>
    public string SerializeBroadcastData() => string.Create(CultureInfo.InvariantCulture,
        $"{GameName.Replace(',', ' ')},{MaxPlayers},{GameMode},{ArenaName},{AvailablePlayerCount},{JoinedPlayerCount}");

    /// <summary>Returns null if the text isn't a valid announcement.</summary>
    public static BroadcastData? DeserializeBroadcastData(string text)
    {
        string[] parts = text.Trim().Split(',');
        static bool Count(string part, out int n) =>
            int.TryParse(part, NumberStyles.Integer, CultureInfo.InvariantCulture, out n) && n is >= 0 and <= 64;
        return parts.Length >= 6 && parts[0].Length <= LongestName && Count(parts[1], out int most) && Count(parts[4], out int free)
            && Count(parts[5], out int joined) ? new(parts[0], most, parts[2], parts[3], free, joined) : null;
    }

    /// <param name="port">Port of the game's room.</param>
    /// <param name="game">Random id of the game, the same on all networks that it is announced on.</param>
    public byte[] ToDatagram(int port, int game)
    {
        string text = SerializeBroadcastData();
        byte[] bytes = new byte[Header + text.Length * 2];
        BinaryPrimitives.WriteInt32LittleEndian(bytes, Key);
        (bytes[4], bytes[5]) = (Version, SubVersion);
        BinaryPrimitives.WriteUInt16LittleEndian(bytes.AsSpan(6), (ushort)port);
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(8), game);
        Encoding.Unicode.GetBytes(text, bytes.AsSpan(Header));
        return bytes;
    }

    public static BroadcastData? OfDatagram(ReadOnlySpan<byte> bytes, out int port, out int game)
    {
        port = game = 0;
        if (bytes.Length < Header || BinaryPrimitives.ReadInt32LittleEndian(bytes) != Key || bytes[4] != Version || bytes[5] != SubVersion)
            return null;
        port = BinaryPrimitives.ReadUInt16LittleEndian(bytes[6..]);
        game = BinaryPrimitives.ReadInt32LittleEndian(bytes[8..]);
        return port == 0 ? null : DeserializeBroadcastData(Encoding.Unicode.GetString(bytes[Header..]));
    }
}
