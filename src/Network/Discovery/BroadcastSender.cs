using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Network.Discovery;

/// <summary>Announces a game on the local network from its own thread until it is disposed.</summary>
public sealed class BroadcastSender : IDisposable
{
    const int Interval = 1000, LooksAgain = 15;

    static readonly IPAddress ownComputer = IPAddress.Parse("127.255.255.255");

    readonly Socket socket = new(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp) { EnableBroadcast = true };
    readonly ManualResetEventSlim stops = new();
    readonly bool staysHere;
    readonly int port, game = Random.Shared.Next();
    volatile byte[] datagram;

    /// <param name="port">Port of the game's room.</param>
    /// <param name="staysHere">Announces the game to this computer only.</param>
    public BroadcastSender(int port, BroadcastData data, bool staysHere)
    {
        (this.port, this.staysHere) = (port, staysHere);
        datagram = data.ToDatagram(port, game);
        new Thread(Serve) { IsBackground = true, Name = "broadcast" }.Start();
    }

    /// <summary>Changes the announcement.</summary>
    public void Tell(BroadcastData data) => datagram = data.ToDatagram(port, game);

    void Serve()
    {
        IPEndPoint[] places = [];
        for (int i = 0; !stops.IsSet; i++)
        {
            if (i % LooksAgain == 0) places = Places();           // networks can change while the game runs
            foreach (var place in places)
            {
                try { socket.SendTo(datagram, place); }
                catch (SocketException) { }                       // this network is down; others may still work
            }
            stops.Wait(Interval);
        }
        socket.Dispose();
    }

    /// <summary>
    /// Returns the broadcast address of each network. The general one, 255.255.255.255, reaches only the first network on some systems.
    /// </summary>
    IPEndPoint[] Places()
    {
        var places = new List<IPEndPoint> { new(ownComputer, BroadcastData.Port) };
        if (staysHere) return [.. places];
        try
        {
            foreach (var card in NetworkInterface.GetAllNetworkInterfaces())
            {
                if (card.OperationalStatus != OperationalStatus.Up || card.NetworkInterfaceType == NetworkInterfaceType.Loopback) continue;
                foreach (var address in card.GetIPProperties().UnicastAddresses)
                {
                    if (address.Address.AddressFamily != AddressFamily.InterNetwork) continue;
                    byte[] all = address.Address.GetAddressBytes(), mask = address.IPv4Mask.GetAddressBytes();
                    for (int i = 0; i < 4; i++) all[i] |= (byte)~mask[i];
                    places.Add(new(new IPAddress(all), BroadcastData.Port));
                }
            }
        }
        catch (NetworkInformationException) { }
        return [.. places];
    }

    public void Dispose() => stops.Set();
}
