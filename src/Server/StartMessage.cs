using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using Network;
using Network.Service;

namespace Server;

/// <summary>The server's first output: its address, and how to make it reachable for friends.</summary>
static class StartMessage
{
    public static void Print(ServerOptions options, ServerAddress server)
    {
        string local = options.IsLocal ? server.Host : HostOf(options.Listen ?? AddressOn(AddressFamily.InterNetwork)
            ?? AddressOn(AddressFamily.InterNetworkV6) ?? IPAddress.Loopback);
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

    static string HostOf(IPAddress address) => address.AddressFamily == AddressFamily.InterNetworkV6 ? $"[{address}]" : $"{address}";

    /// <summary>Any public address. Routers only have a local one with IPv6.</summary>
    static readonly IPAddress internet = IPAddress.Parse("2000::1");

    /// <summary>
    /// This computer's address on the network with the router, or on any without one. If it has several, this is the one that replies have.
    /// Null if there is none.
    /// </summary>
    static IPAddress? AddressOn(AddressFamily family)
    {
        var networks = NetworkInterface.GetAllNetworkInterfaces()
            .Where(static adapter => adapter.OperationalStatus == OperationalStatus.Up
                && adapter.NetworkInterfaceType != NetworkInterfaceType.Loopback)
            .Select(static adapter => adapter.GetIPProperties())
            .OrderByDescending(static network => network.GatewayAddresses.Count > 0);
        foreach (var network in networks)
        {
            var own = network.UnicastAddresses.Select(static a => a.Address).FirstOrDefault(IsUsable);
            var router = network.GatewayAddresses.Select(static a => a.Address).FirstOrDefault(IsUsable);
            if (own is not null) return Transport.LocalAddressTowards(router ?? (family == internet.AddressFamily ? internet : own)) ?? own;
        }
        return null;

        bool IsUsable(IPAddress address) => address.AddressFamily == family && !address.IsIPv6LinkLocal;
    }
}
