using System.Buffers.Binary;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using LiteNetLib;
using Network;
using Network.Service;

namespace Benchmarks;

/// <summary>A minimal room client without game or threads, so that thousands of them fit into one process.</summary>
sealed class RoomPlayer : INetEventListener
{
    /// <summary>Longest latency that is measured, in milliseconds.</summary>
    public const int LongestLatency = 1000;

    readonly NetManager net;
    readonly ClientEncryptionLayer layer;
    readonly IPEndPoint address;
    readonly JoinRequest request;
    readonly byte[] sample = new byte[17];
    NetPeer server;
    int id;

    public RoomPlayer(RoomAccess access)
    {
        (layer, request) = (new(access), new(access.Room));
        net = new(this, layer) { AutoRecycle = true, IPv6Enabled = false, DisconnectTimeout = 60_000 };
        net.StartInManualMode(0);
        address = new(IPAddress.Loopback, int.Parse(access.Address[1..]));
        server = net.Connect(address, request.Write(cookie: []));
    }

    public volatile bool IsPlaying, IsRejected;

    /// <summary>Number of movement samples that this player has sent.</summary>
    public long Sent { get; private set; }

    /// <summary>Received movement samples by their latency in milliseconds.</summary>
    public int[] Latencies { get; } = new int[LongestLatency + 1];

    public void ResetCounters()
    {
        Sent = 0;
        Array.Clear(Latencies);
    }

    /// <param name="milliseconds">Time since the last call.</param>
    /// <param name="receives">False to leave all messages from the server unread and unacknowledged.</param>
    public void Update(float milliseconds, bool receives = true)
    {
        if (receives) net.PollEvents();
        net.ManualUpdate(milliseconds);
    }

    public void SendMovement()
    {
        if (!IsPlaying) return;
        Header.Write(sample, MessageFlags.None, ObjectId.Of(id, 0), 1);
        BinaryPrimitives.WriteInt64LittleEndian(sample.AsSpan(Header.Length), Stopwatch.GetTimestamp());
        server.Send(sample, DeliveryMethod.Unreliable);
        Sent++;
    }

    /// <summary>Sends a reliable message of a certain length to everybody in the room.</summary>
    public void SendMessage(int length)
    {
        byte[] message = new byte[length];
        Header.Write(message, MessageFlags.None, ObjectId.Of(id, 0), 1);
        server.Send(message, DeliveryMethod.ReliableOrdered);
    }

    public void Stop() => net.Stop();

    void INetEventListener.OnNetworkReceive(NetPeer peer, NetPacketReader reader, byte channel, DeliveryMethod method)
    {
        var message = reader.GetRemainingBytesSpan();
        if (message.Length == RoomClient.Handshake.Length) peer.Send(RoomClient.Handshake, DeliveryMethod.ReliableOrdered);
        else if ((Header.FlagsOf(message) & MessageFlags.OfRoom) == 0)
        {
            if (message.Length != sample.Length) return;
            long sent = BinaryPrimitives.ReadInt64LittleEndian(message[Header.Length..]);
            Latencies[Math.Min(LongestLatency, (int)Stopwatch.GetElapsedTime(sent).TotalMilliseconds)]++;
        }
        else if (RoomMessage.TryRead(message, out var change) && change.Type == RoomMessageType.Welcome)
        {
            id = change.Member;
            peer.Send(new RoomMessage(RoomMessageType.Entered, B: 1).ToBytes(), DeliveryMethod.ReliableOrdered);
        }
        else if (change.Type == RoomMessageType.Entered && change.Member == id) IsPlaying = true;
    }

    void INetEventListener.OnPeerConnected(NetPeer peer) => layer.IsConnected = true;

    void INetEventListener.OnPeerDisconnected(NetPeer peer, DisconnectInfo info)
    {
        byte[] data = info.AdditionalData?.GetRemainingBytes() ?? [];
        if (data.Length > 1) server = net.Connect(address, request.Write(data)); else IsRejected = true;
    }

    void INetEventListener.OnConnectionRequest(ConnectionRequest request) { }
    void INetEventListener.OnNetworkError(IPEndPoint from, SocketError error) { }
    void INetEventListener.OnNetworkReceiveUnconnected(IPEndPoint from, NetPacketReader reader, UnconnectedMessageType type) { }
    void INetEventListener.OnNetworkLatencyUpdate(NetPeer peer, int latency) { }
}
