using System.Net.NetworkInformation;
using System.Net.Sockets;
using Network.Service;

namespace Server;

/// <summary>The server's first output: its address, and how to make it reachable for friends.</summary>
static class StartMessage
{
    public static void Print(ServerOptions options, ServerAddress server)
    {
        string local = options.IsLocal ? server.Host : LocalAddress ?? server.Host;
        var address = ServerAddress.Read(options.Address, server.Port) ?? server with { Host = local };
        Console.WriteLine($"Address for players: {address with { Key = server.Key }}");
        if (options.IsLocal) return;
        if (options.Address != "") { Console.WriteLine($"Open port {server.Port} for TCP and UDP."); return; }
        Console.WriteLine($"""

            Players on your network paste this address into the game: Settings > Server.
            For friends on the internet:
              1. In your router, forward port {server.Port} (TCP and UDP) to {local}, and allow it in this computer's firewall.
              2. Send them the same address with your public IP address instead of {local}. Search the web for "what is my IP".
            To type an address instead of pasting it, leave out # and everything after it.
            """);
    }

    /// <summary>This computer's IPv4 address on the network with the router, or null.</summary>
    static string? LocalAddress => NetworkInterface.GetAllNetworkInterfaces()
        .Where(static adapter => adapter.OperationalStatus == OperationalStatus.Up)
        .Select(static adapter => adapter.GetIPProperties())
        .Where(static network => network.GatewayAddresses.Count > 0)
        .SelectMany(static network => network.UnicastAddresses)
        .FirstOrDefault(static found => found.Address.AddressFamily == AddressFamily.InterNetwork)?.Address.ToString();
}
