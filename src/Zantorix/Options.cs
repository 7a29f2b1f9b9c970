using System.Globalization;
using System.Net;
using System.Net.Sockets;
using Network.Service;
using Network;

namespace Zantorix;

/// <summary>What the command line asks for. Every switch is described once, here; <c>--help</c> and the checks come from it.</summary>
public sealed class Options
{
    public string Scene { get; private set; } = "";
    public string Panel { get; private set; } = "";
    public string Camera { get; private set; } = "";
    public string Mode { get; private set; } = "";
    public int? Bots { get; private set; }
    public int? Seed { get; private set; }
    public (int Width, int Height) Size { get; private set; } = (1280, 720);
    public string Data { get; private set; } = "";
    public string Input { get; private set; } = "";
    public List<(double Seconds, string File)> Pictures { get; } = [];
    public double? Quit { get; private set; }
    public bool Headless { get; private set; }
    public string Report { get; private set; } = "";
    public string Quality { get; private set; } = "";
    public float? RoundMinutes { get; private set; }
    public bool Overlay { get; private set; }
    public bool Mute { get; private set; }
    public string Sound { get; private set; } = "";

    /// <summary>"host" or "join".</summary>
    public string Lan { get; private set; } = "";
    public string Online { get; private set; } = "";

    /// <summary>Without a port it is 0.</summary>
    public string Server { get; private set; } = "";
    public int? People { get; private set; }
    public LineFaults? Line { get; private set; }
    public bool UsesNetwork => Lan != "" || Online != "";
    public bool Help { get; private set; }

    sealed record Switch(string Name, string Value, string Text, Action<Options, string> Set);

    static readonly Switch[] switches =
    [
        new("--scene", "NAME", "start in this scene: Mainmenu, RuinKorrid, ...", (o, v) => o.Scene = v),
        new("--panel", "NAME", "open this panel at once, by its class name", (o, v) => o.Panel = v),
        new("--camera", "NAME", "FPS, ThirdPerson or TopView", (o, v) => o.Camera = v),
        new("--mode", "NAME", "DeathMatch, TeamdeathMatch, HardcoreMode or SurvivalMatch", (o, v) => o.Mode = v),
        new("--bots", "N", "how many bots play; with 8 a bot's brain drives the local player too", (o, v) => o.Bots = Whole(v, 0, 8)),
        new("--seed", "N", "the same number gives the same match", (o, v) => o.Seed = Whole(v, int.MinValue, int.MaxValue)),
        new("--lan", "host|join", "hosts a game on the local network, or joins the first that it finds", (o, v) => o.Lan = OneOf(v, "host", "join")),
        new("--online", "quick|NAME", "plays online: with whoever is there, or in the room of that name", (o, v) => o.Online = v),
        new("--server", "ADDRESS[:PORT]", "the server to play on; with --lan, where to host or what to join", (o, v) => o.Server = v),
        new("--people", "N", "a host's match starts when so many are there", (o, v) => o.People = Whole(v, 1, 8)),
        new("--line", "LOSS,DOUBLED,DELAY", "a bad line: percent, percent, milliseconds there and back", (o, v) => o.Line = LineOf(v)),
        new("--size", "WxH", "size of the window, 1280x720 by default", (o, v) => o.Size = SizeOf(v)),
        new("--data", "DIR", "where the player's data lives; two copies of the game need two", (o, v) => o.Data = v),
        new("--input", "FILE", "plays timed key, mouse, pad and touch events (docs/input-scripts.md)", (o, v) => o.Input = v),
        new("--picture", "SECONDS:FILE", "saves a picture at that game second; any number of them", (o, v) => o.Pictures.Add(PictureOf(v))),
        new("--quit", "SECONDS", "ends after so many game seconds", (o, v) => o.Quit = Seconds(v)),
        new("--headless", "", "no window, as fast as it can, the same game time", (o, _) => o.Headless = true),
        new("--report", "FILE", "writes what the run cost and what was played, as JSON", (o, v) => o.Report = v),
        new("--quality", "LEVEL", "Low, Medium, High or Ultra; chosen by measuring when not given", (o, v) => o.Quality = v),
        new("--round", "MINUTES", "length of a round", (o, v) => o.RoundMinutes = (float)Seconds(v)),
        new("--overlay", "", "shows the developer's overlay from the start (F3)", (o, _) => o.Overlay = true),
        new("--mute", "", "no sound", (o, _) => o.Mute = true),
        new("--sound", "FILE", "writes what one would hear into a WAV file instead of playing it", (o, v) => o.Sound = v),
        new("--help", "", "this list", (o, _) => o.Help = true),
    ];

    /// <summary>Throws a <see cref="FormatException"/> with a sentence that names the switch.</summary>
    public static Options Read(string[] arguments)
    {
        var options = new Options();
        for (int i = 0; i < arguments.Length; i++)
        {
            string name = arguments[i];
            var known = Array.Find(switches, s => s.Name == name) ?? throw new FormatException($"There is no switch {name}; --help lists them.");
            string value = "";
            if (known.Value != "")
            {
                if (i + 1 >= arguments.Length) throw new FormatException($"{name} wants {known.Value}.");
                value = arguments[++i];
            }
            try { known.Set(options, value); }
            catch (FormatException wrong) { throw new FormatException($"{name} {value}: {wrong.Message}"); }
        }
        return options;
    }

    public static string HelpText =>
        "Zantorix, an arena shooter.\n\n" + string.Join("\n", switches.Select(s => $"  {$"{s.Name} {s.Value}",-26} {s.Text}"));

    static int Whole(string text, int least, int most) =>
        int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int n) && n >= least && n <= most
            ? n : throw new FormatException($"that is no whole number from {least} to {most}.");

    static double Seconds(string text) =>
        double.TryParse(text, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out double n) && double.IsFinite(n)
            ? n : throw new FormatException("that is no number like 12.5.");

    static string OneOf(string text, params string[] all) =>
        all.Contains(text) ? text : throw new FormatException($"it is {string.Join(" or ", all)}.");

    /// <summary>The server for what lies beyond the local network; null when another one than that of the player's choice is not asked for.</summary>
    public ServerAddress? Service => Server == "" || Lan != "" ? null
        : ServerAddress.Read(Server) ?? throw new FormatException($"--server {Server}: an address reads like play.example.org or 192.0.2.7:{Limits.Port}.");

    /// <summary>On the local network.</summary>
    public static IPEndPoint PlaceOf(string text)
    {
        int colon = text.LastIndexOf(':');
        string host = colon < 0 ? text : text[..colon];
        int port = colon < 0 ? 0 : Whole(text[(colon + 1)..], 1, 65535);
        try { return new(Dns.GetHostAddresses(host, AddressFamily.InterNetwork)[0], port); }
        catch (Exception problem) when (problem is SocketException or ArgumentException or IndexOutOfRangeException)
        {
            throw new FormatException("there is no such address.");
        }
    }

    static LineFaults LineOf(string text)
    {
        string[] parts = text.Split(',');
        if (parts.Length != 3) throw new FormatException("a bad line reads like 5,1,100.");
        return new(Seconds(parts[0]), Seconds(parts[1]), Seconds(parts[2]));
    }

    static (int, int) SizeOf(string text)
    {
        string[] parts = text.Split('x');
        if (parts.Length != 2) throw new FormatException("a size reads like 1280x720.");
        return (Whole(parts[0], 320, 7680), Whole(parts[1], 240, 4320));
    }

    static (double, string) PictureOf(string text)
    {
        int colon = text.IndexOf(':');
        if (colon < 1 || colon == text.Length - 1) throw new FormatException("a picture reads like 4.5:picture.png.");
        return (Seconds(text[..colon]), text[(colon + 1)..]);
    }
}
