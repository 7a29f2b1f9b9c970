using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using Network;
using Network.Service;

namespace Server;

/// <summary>The server's first output: its address, and how to make it reachable for friends.</summary>
static class StartMessage
{
    public static void Print(ServerOptions options, ServerAddress address, int port)
    {
        Console.WriteLine($"Address for players: {address}");
        if (options.Address != "") Console.WriteLine($"Open port {port} for TCP and UDP.");
        else if (!options.IsLocal) Console.WriteLine($"""

            Players on your network paste this address into the game: Settings > Server.
            For friends on the internet:
              1. In your router, forward port {port} (TCP and UDP) to {address.Host}, and allow it in this computer's firewall.
              2. Send them the same address with your public IP address instead of {address.Host}. Search the web for "what is my IP".
            To type an address instead of pasting it, leave out # and everything after it.

            The server stops when you close this window.
            """);
    }

    /// <summary>Returns the address for players, from the server's own one.</summary>
    public static ServerAddress AddressForPlayers(ServerOptions options, ServerAddress server)
    {
        if (ServerAddress.Read(options.Address, server.Port) is { } chosen) return chosen with { Key = server.Key };
        return options.IsLocal ? server : server with
        {
            Host = HostOf(options.Listen ?? AddressOn(AddressFamily.InterNetwork) ?? AddressOn(AddressFamily.InterNetworkV6)
                ?? IPAddress.Loopback),
        };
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
