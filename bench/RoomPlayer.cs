using System.Buffers.Binary;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using LiteNetLib;
using LiteNetLib.Layers;
using Network;
using Network.Service;

namespace Benchmarks;

/// <summary>
/// A room client without game or threads, so that thousands of them fit into one process. It enters matches, and runs them as host.
/// </summary>
sealed class RoomPlayer : INetEventListener, IRoomListener
{
    /// <summary>Longest latency that is measured, in milliseconds.</summary>
    public const int LongestLatency = 1000;

    /// <summary>Number of the message with which the host announces the state of the match, once a second.</summary>
    const int Announcement = 2;
    const float AnnouncementInterval = 1000;

    readonly NetManager net;
    readonly ClientEncryptionLayer layer;
    readonly IPEndPoint address;
    readonly JoinRequest request;
    readonly byte[] sample = new byte[17], announcement = new byte[Header.Length];
    NetPeer server;
    float sinceAnnouncement = AnnouncementInterval;

    /// <param name="via">Port of a relay in front of the server; 0 for none.</param>
    /// <param name="change">Adds a layer that changes the player's datagrams.</param>
    public RoomPlayer(RoomAccess access, int via = 0, Func<PacketLayerBase, PacketLayerBase>? change = null)
    {
        (layer, request) = (new(access), new(access.Room));
        net = new(this, change?.Invoke(layer) ?? layer) { AutoRecycle = true, IPv6Enabled = false, DisconnectTimeout = 60_000 };
        net.StartInManualMode(0);
        address = new(IPAddress.Loopback, via > 0 ? via : int.Parse(access.Address[1..]));
        server = net.Connect(address, request.Write(cookie: []));
    }

    public RoomState Room { get; } = new();
    public volatile bool IsPlaying, IsRejected;

    /// <summary>True if the player joins the room when it is connected.</summary>
    public bool Joins { get; init; } = true;

    /// <summary>True if the player enters matches by itself.</summary>
    public bool Enters { get; set; } = true;

    /// <summary>True if the player runs the match while it is host.</summary>
    public bool RunsMatches { get; set; } = true;

    /// <summary>True if the state of the match is known, and if its host has sent something since this player has entered it.</summary>
    public bool KnowsMatch { get; private set; }
    public bool HasHost { get; private set; }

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
        sinceAnnouncement += milliseconds;
        if (IsPlaying && RunsMatches && Room.IsHost && sinceAnnouncement >= AnnouncementInterval)
        {
            sinceAnnouncement = 0;
            const MessageFlags flags = MessageFlags.ByHost | MessageFlags.SentToLateJoiners | MessageFlags.ReturnedToSender;
            Header.Write(announcement, flags, ObjectId.Shared, Announcement);
            server.Send(announcement, DeliveryMethod.ReliableOrdered);
        }
        net.ManualUpdate(milliseconds);
    }

    public void SendMovement()
    {
        if (!IsPlaying) return;
        Header.Write(sample, MessageFlags.None, ObjectId.Of(Room.Me, 0), 1);
        BinaryPrimitives.WriteInt64LittleEndian(sample.AsSpan(Header.Length), Stopwatch.GetTimestamp());
        server.Send(sample, DeliveryMethod.Unreliable);
        Sent++;
    }

    /// <summary>Sends a reliable message of a certain length to everybody in the room.</summary>
    public void SendMessage(int length, MessageFlags flags = MessageFlags.None, int number = 1)
    {
        byte[] message = new byte[length];
        Header.Write(message, flags, ObjectId.Of(Room.Me, 0), number);
        server.Send(message, DeliveryMethod.ReliableOrdered);
    }

    /// <summary>Enters the current match.</summary>
    public void Enter() =>
        server.Send(new RoomMessage(RoomMessageType.Entered, B: (byte)Room.Match).ToBytes(), DeliveryMethod.ReliableOrdered);

    public void Stop()
    {
        server.Disconnect();
        net.Stop();
    }

    void IRoomListener.Received(ReadOnlySpan<byte> message)
    {
        KnowsMatch |= message.Length == announcement.Length && Header.NumberOf(message) == Announcement;
        HasHost |= KnowsMatch && IsPlaying && Header.SenderOf(message) == Room.Host;
        if (message.Length != sample.Length) return;
        long sent = BinaryPrimitives.ReadInt64LittleEndian(message[Header.Length..]);
        Latencies[Math.Min(LongestLatency, (int)Stopwatch.GetElapsedTime(sent).TotalMilliseconds)]++;
    }

    void IRoomListener.RoomChanged(in RoomMessage change)
    {
        if (Room.Me == 0) return;
        IsPlaying = Room.Find(Room.Me) is { IsPlaying: true };
        if (change.Type is RoomMessageType.Welcome or RoomMessageType.Phase && Room.Phase == Phase.Match && Enters) Enter();
    }

    void IRoomListener.Closed(CloseReason why) { }

    void INetEventListener.OnNetworkReceive(NetPeer peer, NetPacketReader reader, byte channel, DeliveryMethod method)
    {
        var message = reader.GetRemainingBytesSpan();
        if (message.Length != RoomClient.Handshake.Length) Room.Receive(message, this);
        else if (Joins) peer.Send(RoomClient.Handshake, DeliveryMethod.ReliableOrdered);
    }

    void INetEventListener.OnPeerConnected(NetPeer peer) => layer.IsConnected = true;

    void INetEventListener.OnPeerDisconnected(NetPeer peer, DisconnectInfo info)
    {
        byte[] data = info.AdditionalData?.GetRemainingBytes() ?? [];
        if (data.Length > 1) server = net.Connect(address, request.Write(data)); else (IsRejected, IsPlaying) = (true, false);
    }

    void INetEventListener.OnConnectionRequest(ConnectionRequest request) { }
    void INetEventListener.OnNetworkError(IPEndPoint from, SocketError error) { }
    void INetEventListener.OnNetworkReceiveUnconnected(IPEndPoint from, NetPacketReader reader, UnconnectedMessageType type) { }
    void INetEventListener.OnNetworkLatencyUpdate(NetPeer peer, int latency) { }
}
