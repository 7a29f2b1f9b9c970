using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Network.Discovery;

/// <summary>Announces a game on the local network from its own thread until it is disposed.</summary>
public sealed class BroadcastSender : IDisposable
{
    const int Interval = 1000, RefreshInterval = 15;

    static readonly IPAddress ownComputer = IPAddress.Parse("127.255.255.255");

    readonly ManualResetEventSlim stops = new();
    readonly bool localOnly;
    readonly int port, game = Random.Shared.Next();
    volatile byte[] datagram;
    volatile bool hasNetworkChanged;

    /// <param name="port">Port of the game's room.</param>
    /// <param name="localOnly">Announces the game to this computer only.</param>
    public BroadcastSender(int port, BroadcastData data, bool localOnly)
    {
        (this.port, this.localOnly) = (port, localOnly);
        datagram = data.ToDatagram(port, game);
        try { NetworkChange.NetworkAddressChanged += OnNetworkChanged; }
        catch (NetworkInformationException) { }                   // not available in some sandboxes
        new Thread(Serve) { IsBackground = true, Name = "broadcast" }.Start();
    }

    /// <summary>Changes the announcement.</summary>
    public void Update(BroadcastData data) => datagram = data.ToDatagram(port, game);

    /// <summary>Players may connect to their Wi-Fi after they have hosted the match.</summary>
    void OnNetworkChanged(object? sender, EventArgs change) => hasNetworkChanged = true;

    void Serve()
    {
        (IPAddress, IPEndPoint)[] networks = [];
        for (int i = 0; !stops.IsSet; i++)
        {
            if (hasNetworkChanged || i % RefreshInterval == 0)    // some changes aren't reported
            {
                hasNetworkChanged = false;
                networks = FindNetworks();
            }
            Send(datagram, networks);
            stops.Wait(Interval);
        }
        Send(BroadcastData.Ended.ToDatagram(port, game), networks);
    }

    static void Send(byte[] datagram, (IPAddress From, IPEndPoint To)[] networks)
    {
        foreach (var (from, to) in networks)
        {
            try
            {
                using var socket = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
                socket.EnableBroadcast = true;
                socket.Bind(new IPEndPoint(from, 0));
                socket.SendTo(datagram, to);
            }
            catch (SocketException) { }                           // this network is down; others may still work
        }
    }

    /// <summary>
    /// Returns the broadcast address of each network. The general one, 255.255.255.255, reaches only the first network on some systems.
    /// Others join at the address that the announcement comes from, so it must be the one from which this computer responds to them: with
    /// Wi-Fi and cable in the same network, the operating system prefers one of the two.
    /// </summary>
    (IPAddress From, IPEndPoint To)[] FindNetworks()
    {
        var networks = new List<(IPAddress, IPEndPoint)> { (IPAddress.Loopback, new(ownComputer, BroadcastData.Port)) };
        if (localOnly) return [.. networks];
        try
        {
            var own = NetworkInterface.GetAllNetworkInterfaces().Where(static adapter =>
                    adapter is { OperationalStatus: OperationalStatus.Up, NetworkInterfaceType: not NetworkInterfaceType.Loopback })
                .SelectMany(static adapter => adapter.GetIPProperties().UnicastAddresses)
                .Where(static address => address.Address.AddressFamily == AddressFamily.InterNetwork).ToList();
            foreach (var address in own)
            {
                byte[] last = address.Address.GetAddressBytes(), mask = address.IPv4Mask.GetAddressBytes();
                for (int i = 0; i < 4; i++) last[i] |= (byte)~mask[i];
                IPAddress all = new(last), neighbour;
                do
                {
                    last[3]--;
                    neighbour = new(last);
                }
                while (own.Exists(other => other.Address.Equals(neighbour)));
                networks.Add((Transport.LocalAddressTowards(neighbour) ?? address.Address, new(all, BroadcastData.Port)));
            }
        }
        catch (NetworkInformationException) { }
        return [.. networks.Distinct()];
    }

    public void Dispose()
    {
        NetworkChange.NetworkAddressChanged -= OnNetworkChanged;
        stops.Set();
    }
}
