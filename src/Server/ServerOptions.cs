using System.Net;
using System.Net.Sockets;
using Network;
using Network.Service;
using Npgsql;
using static Network.CommandLine;

namespace Server;

/// <summary>Options from the command line.</summary>
public sealed class ServerOptions
{
    public int Port { get; set; } = Limits.Port;
    public string Data { get; set; } = "";
    public string Database { get; set; } = "";
    public string Address { get; set; } = "";

    /// <summary>Address of this computer on which rooms listen; null for all.</summary>
    public IPAddress? Listen { get; set; }

    /// <summary>Seconds without players after which the server stops; 0 for never.</summary>
    public int Idle { get; set; }

    /// <summary>Process id of the game that started this server; 0 if none.</summary>
    public int Game { get; private set; }

    /// <summary>Limits for one client address.</summary>
    public int Connections { get; set; } = 1000;
    public int Accounts { get; set; } = 500;

    /// <summary>Serves this computer only. Games find the server through a file.</summary>
    public bool IsLocal { get; set; }
    public string Backup { get; private set; } = "";
    public string Write { get; private set; } = "";
    public long? To { get; private set; }
    public int Cash { get; private set; }
    public int Gold { get; private set; }
    public int Diamonds { get; private set; }
    public bool Help { get; private set; }

    static readonly CommandLineOption<ServerOptions>[] all =
    [
        new("--port", "N", $"port for HTTPS and UDP (default: {Limits.Port}; 0 picks a free one)",
            (o, v) => o.Port = Integer(v, 0, 65_535)),
        new("--data", "DIR", "data folder (default: Zantorix/server in the user's local application data)", (o, v) => o.Data = v),
        new("--database", "CONNECTION", "PostgreSQL connection, to share between servers: Host=...;Database=...;Username=...",
            (o, v) => o.Database = Connection(v)),
        new("--address", "HOST[:PORT]", "public address of this server; required if several servers share a database", (o, v) =>
            o.Address = ServerAddress.Read(v) is not null ? v
                : throw new FormatException($"expected an address like play.example.org or [2001:db8::7]:{Limits.Port}.")),
        new("--listen", "IP", "address of this computer that players use for matches, if it has several (default: all)",
            (o, v) => o.Listen = OwnAddress(v)),
        new("--local", "", "serve this computer only; local games find it automatically", (o, _) => o.IsLocal = true),
        new("--idle", "SECONDS", "shut down after this long without players", (o, v) => o.Idle = Integer(v, 0, int.MaxValue)),
        new("--game", "PID", "with --idle, also shut down when this process has ended and nobody is playing",
            (o, v) => o.Game = Integer(v, 1, int.MaxValue)),
        new("--connections", "N", "connections allowed from one address (default: 1000)",
            (o, v) => o.Connections = Integer(v, 0, RateLimits.Connections)),
        new("--accounts", "N", "new accounts allowed from one address a day (default: 500)",
            (o, v) => o.Accounts = Integer(v, 0, int.MaxValue)),
        new("--backup", "FILE", "copy the SQLite database to a new file instead of starting; works while a server is running",
            (o, v) => o.Backup = v),
        new("--write", "TEXT", "send all players a message (a gift, with --cash and so on) instead of starting",
            (o, v) => o.Write = v.Length <= Limits.MaxPropertyLength ? v
                : throw new FormatException($"expected at most {Limits.MaxPropertyLength} characters.")),
        new("--to", "NUMBER", "send it only to the player with this id", (o, v) => o.To = Integer(v, 1, int.MaxValue)),
        new("--cash", "N", "in the gift", (o, v) => o.Cash = Integer(v, 0, 1_000_000)),
        new("--gold", "N", "in the gift", (o, v) => o.Gold = Integer(v, 0, 1_000_000)),
        new("--diamonds", "N", "in the gift", (o, v) => o.Diamonds = Integer(v, 0, 1_000_000)),
        new("--help", "", "show this help", (o, _) => o.Help = true),
    ];

    /// <summary>Parses the arguments. Throws a <see cref="FormatException"/> that names the invalid option.</summary>
    public static ServerOptions Read(string[] arguments)
    {
        var options = Apply(new ServerOptions(), all, arguments);
        if (options.Data == "") options.Data = LocalServerFile.Folder;
        return options;
    }

    /// <summary>Returns the connection with its usual keywords, since Npgsql also accepts others, such as Server for Host.</summary>
    static string Connection(string text)
    {
        try { if (new NpgsqlConnectionStringBuilder(text) is { Host.Length: > 0 } connection) return connection.ToString(); }
        catch (ArgumentException) { }
        throw new FormatException("expected a connection like Host=...;Database=...;Username=...;Password=....");
    }

    static IPAddress OwnAddress(string text)
    {
        const string Expected = "expected an IP address of this computer.";
        if (!IPAddress.TryParse(text, out var address)) throw new FormatException(Expected);
        try { new UdpClient(new IPEndPoint(address, 0)).Dispose(); }
        catch (SocketException) { throw new FormatException(Expected); }
        return address;
    }

    public static string HelpText => $"Zantorix server\n\n{Describe(all)}";
}
