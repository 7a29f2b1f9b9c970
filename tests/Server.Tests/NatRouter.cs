using System.Net;
using System.Net.Sockets;

namespace Tests;

/// <summary>A router between a client and the server that translates the client's address (NAT).</summary>
sealed class NatRouter : IDisposable
{
    readonly UdpClient inside = Open();
    readonly IPEndPoint server;
    IPEndPoint client;
    UdpClient outside = Open();

    /// <param name="port">Port of the server.</param>
    public NatRouter(int port)
    {
        client = server = new(IPAddress.Loopback, port);
        Forward(inside, datagram =>
        {
            client = datagram.RemoteEndPoint;
            lock (Sent) Sent.Add(datagram.Buffer);
            outside.Send(datagram.Buffer, server);
        });
        ForwardToClient();
    }

    static UdpClient Open() => new(new IPEndPoint(IPAddress.Loopback, 0));
    void ForwardToClient() => Forward(outside, datagram => inside.Send(datagram.Buffer, client));

    static async void Forward(UdpClient from, Action<UdpReceiveResult> send)
    {
        try { while (true) send(await from.ReceiveAsync()); }
        catch (Exception closed) when (closed is ObjectDisposedException or SocketException) { }
    }

    /// <summary>Port for the client to connect to.</summary>
    public int Port => ((IPEndPoint)inside.Client.LocalEndPoint!).Port;

    /// <summary>The datagrams that the client has sent.</summary>
    public List<byte[]> Sent { get; } = [];

    /// <summary>Sends a datagram from the address at which the server knows the client.</summary>
    public void Forge(byte[] datagram) => outside.Send(datagram, server);

    public void ChangeAddress()
    {
        outside.Dispose();
        outside = Open();
        ForwardToClient();
    }

    public void Dispose()
    {
        inside.Dispose();
        outside.Dispose();
    }
}
