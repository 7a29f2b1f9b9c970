using System.Globalization;
using System.Net;
using System.Net.Sockets;
using Network;
using Network.Service;
using static Network.CommandLine;

namespace Zantorix;

/// <summary>Parses option values. Invalid ones throw a <see cref="FormatException"/> that says what was expected.</summary>
static class OptionValues
{
    public static double Number(string text, double least, double most) =>
        double.TryParse(text, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out double n) && n >= least && n <= most
            ? n : throw new FormatException($"expected a number from {least} to {most}, such as 12.5.");

    public static string OneOf(string text, params string[] all) =>
        all.Contains(text) ? text : throw new FormatException($"expected {List(all)}.");

    public static T OneOf<T>(string text) where T : struct, Enum => Enum.Parse<T>(OneOf(text, Enum.GetNames<T>()));
    public static string Names<T>() where T : struct, Enum => List(Enum.GetNames<T>());
    public static string List(string[] all) => string.Join(", ", all[..^1]) + " or " + all[^1];

    public static (int, int) Size(string text) => text.Split('x') is [var width, var height]
        ? (Integer(width, 320, 7680), Integer(height, 240, 4320)) : throw new FormatException("expected WIDTHxHEIGHT, such as 1280x720.");

    public static (double, string) Picture(string text) => text.Split(':', 2) is [var seconds, not "" and var file]
        ? (Number(seconds, 0, 1e9), file) : throw new FormatException("expected SECONDS:FILE, such as 4.5:picture.png.");

    public static NetworkConditions Connection(string text) => text.Split(',') is [var loss, var duplicates, var roundTrip]
        ? new(Number(loss, 0, 100), Number(duplicates, 0, 100), Number(roundTrip, 0, 60_000))
        : throw new FormatException("expected LOSS,DUP,RTT, such as 5,1,100.");

    /// <summary>Parses an address on the local network, where games use IPv4. The port is 0 if there is none.</summary>
    public static IPEndPoint LanAddress(string text)
    {
        var address = ServerAddress.Read(text, port: 0) ?? throw new FormatException("expected an address such as 192.168.0.7:50000.");
        try
        {
            return Dns.GetHostAddresses(address.HostName, AddressFamily.InterNetwork) is [var first, ..] ? new(first, address.Port)
                : throw new FormatException("games on the local network need an IPv4 address.");
        }
        catch (SocketException) { throw new FormatException("there is no such address."); }
    }
}
