using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Network.Discovery;

/// <summary>Makes a game known on the local network, on a thread of its own, until it is disposed of.</summary>
public sealed class BroadcastSender : IDisposable
{
    const int Interval = 1000, LooksAgain = 15;

    static readonly IPAddress ownComputer = IPAddress.Parse("127.255.255.255");

    readonly Socket socket = new(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp) { EnableBroadcast = true };
    readonly ManualResetEventSlim stops = new();
    readonly bool staysHere;
    readonly int port, game = Random.Shared.Next();
    volatile byte[] datagram;

    /// <param name="port">Of the game's room.</param>
    /// <param name="staysHere">Only games on this computer hear of it.</param>
    public BroadcastSender(int port, BroadcastData data, bool staysHere)
    {
        (this.port, this.staysHere) = (port, staysHere);
        datagram = data.ToDatagram(port, game);
        new Thread(Serve) { IsBackground = true, Name = "broadcast" }.Start();
    }

    /// <summary>From now on it says this.</summary>
    public void Tell(BroadcastData data) => datagram = data.ToDatagram(port, game);

    void Serve()
    {
        IPEndPoint[] places = [];
        for (int i = 0; !stops.IsSet; i++)
        {
            if (i % LooksAgain == 0) places = Places();           // a cable may have been plugged in
            foreach (var place in places)
            {
                try { socket.SendTo(datagram, place); }
                catch (SocketException) { }                       // that network has gone; others may be there
            }
            stops.Wait(Interval);
        }
        socket.Dispose();
    }

    /// <summary>Each network has its own address for all. A system's common one reaches only the first of them.</summary>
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
