using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Network.Discovery;

/// <summary>Announces a game on the local network from its own thread until it is disposed.</summary>
public sealed class BroadcastSender : IDisposable
{
    const int Interval = 1000, RefreshInterval = 15;

    static readonly IPAddress ownComputer = IPAddress.Parse("127.255.255.255");

    readonly Socket socket = new(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp) { EnableBroadcast = true };
    readonly ManualResetEventSlim stops = new();
    readonly bool localOnly;
    readonly int port, game = Random.Shared.Next();
    volatile byte[] datagram;

    /// <param name="port">Port of the game's room.</param>
    /// <param name="localOnly">Announces the game to this computer only.</param>
    public BroadcastSender(int port, BroadcastData data, bool localOnly)
    {
        (this.port, this.localOnly) = (port, localOnly);
        datagram = data.ToDatagram(port, game);
        new Thread(Serve) { IsBackground = true, Name = "broadcast" }.Start();
    }

    /// <summary>Changes the announcement.</summary>
    public void Update(BroadcastData data) => datagram = data.ToDatagram(port, game);

    void Serve()
    {
        IPEndPoint[] receivers = [];
        for (int i = 0; !stops.IsSet; i++)
        {
            if (i % RefreshInterval == 0) receivers = BroadcastAddresses();           // networks can change while the game runs
            foreach (var receiver in receivers)
            {
                try { socket.SendTo(datagram, receiver); }
                catch (SocketException) { }                       // this network is down; others may still work
            }
            stops.Wait(Interval);
        }
        socket.Dispose();
    }

    /// <summary>
    /// Returns the broadcast address of each network. The general one, 255.255.255.255, reaches only the first network on some systems.
    /// </summary>
    IPEndPoint[] BroadcastAddresses()
    {
        var receivers = new List<IPEndPoint> { new(ownComputer, BroadcastData.Port) };
        if (localOnly) return [.. receivers];
        try
        {
            foreach (var adapter in NetworkInterface.GetAllNetworkInterfaces())
            {
                if (adapter is not { OperationalStatus: OperationalStatus.Up, NetworkInterfaceType: not NetworkInterfaceType.Loopback })
                    continue;
                foreach (var address in adapter.GetIPProperties().UnicastAddresses)
                {
                    if (address.Address.AddressFamily != AddressFamily.InterNetwork) continue;
                    byte[] all = address.Address.GetAddressBytes(), mask = address.IPv4Mask.GetAddressBytes();
                    for (int i = 0; i < 4; i++) all[i] |= (byte)~mask[i];
                    receivers.Add(new(new IPAddress(all), BroadcastData.Port));
                }
            }
        }
        catch (NetworkInformationException) { }
        return [.. receivers];
    }

    public void Dispose() => stops.Set();
}
