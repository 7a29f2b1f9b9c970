using System.Net;
using Engine.Desktop.Rendering;
using Game.Weapons;
using Network;
using Network.Service;

namespace Zantorix;

/// <summary>Options from the command line. <c>Options.Switches.cs</c> defines and describes them.</summary>
public sealed partial class Options
{
    public string Scene { get; private set; } = "";
    public string Panel { get; private set; } = "";
    public CameraMode? Camera { get; private set; }
    public string Mode { get; private set; } = "DeathMatch";
    public int? Bots { get; private set; }
    public int? Gun { get; private set; }
    public int? Seed { get; private set; }
    public double? RoundMinutes { get; private set; }

    /// <summary>"host" or "join".</summary>
    public string Lan { get; private set; } = "";
    public string Online { get; private set; } = "";

    string Server { get; set; } = "";
    public int? People { get; private set; }
    public NetworkConditions? Connection { get; private set; }
    public bool UsesNetwork => Lan != "" || Online != "";

    /// <summary>Address of the online server, or null to use the one from the player's settings.</summary>
    public ServerAddress? Service { get; private set; }

    /// <summary>Address to host on or to join on the local network. The port is 0 if none was given.</summary>
    public IPEndPoint? LanAddress { get; private set; }

    /// <summary>Size of the window, or null to fit the display.</summary>
    public (int Width, int Height)? Size { get; private set; }
    public QualityLevel? Quality { get; private set; }
    public bool Overlay { get; private set; }
    public bool Mute { get; private set; }

    public string Data { get; private set; } = "";

    public string Input { get; private set; } = "";
    public List<(double Seconds, string File)> Pictures { get; } = [];
    public string Sound { get; private set; } = "";
    public bool Live { get; private set; }
    public string Report { get; private set; } = "";
    public double? Quit { get; private set; }
    public int? Rounds { get; private set; }
    public bool Headless { get; private set; }
    public bool Help { get; private set; }

    /// <summary>True if the options contain one for automation.</summary>
    public bool IsAutomated { get; private set; }

    /// <summary>Parses the arguments. Throws a <see cref="FormatException"/> that names the invalid option.</summary>
    public static Options Read(string[] arguments)
    {
        var options = CommandLine.Apply(new Options(), [.. groups.SelectMany(static group => group.Options)], arguments);
        options.IsAutomated = AreAutomated(arguments);
        options.Check();
        return options;
    }

    void ReadServer()
    {
        try
        {
            if (Lan != "") LanAddress = OptionValues.LanAddress(Server);
            else Service = ServerAddress.Read(Server)
                ?? throw new FormatException($"expected an address such as play.example.org or 192.0.2.7:{Limits.Port}.");
        }
        catch (FormatException problem) { throw new FormatException($"--server {Server}: {problem.Message}"); }
    }

    /// <summary>Rejects combinations of options that can't work.</summary>
    void Check()
    {
        if (Headless && Quit is null) throw new FormatException("--headless requires --quit SECONDS.");
        if (Online == "quick" && RoundMinutes is not null)
            throw new FormatException("--round can't be used with --online quick: the server sets the round length.");
        if (Server != "") ReadServer();
        if (Pictures.Count == 0) return;
        if (Headless) throw new FormatException("--picture can't be used with --headless.");
        if (Pictures.Max(static p => p.Seconds) > Quit)
            throw new FormatException($"--picture: the time must be before --quit ({Quit} seconds).");
    }

    /// <summary>Help text, also part of docs/command-line.md.</summary>
    public static string HelpText =>
        string.Join("\n\n", groups.Select(static group => $"{group.Title}\n{CommandLine.Describe(group.Options)}"));
}
