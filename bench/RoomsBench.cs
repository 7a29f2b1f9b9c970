using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using LiteNetLib;
using Network;
using Network.Service;

namespace Benchmarks;

/// <summary>Measures a server with a thousand players in full rooms, each sending movement 20 times a second.</summary>
static class RoomsBench
{
    const int Players = 1000, Places = 8, Samples = 20, Threads = 4;
    static readonly TimeSpan lasts = TimeSpan.FromSeconds(20);

    /// <summary>A minimal client, so that the benchmark doesn't measure itself.</summary>
    sealed class Player : INetEventListener
    {
        readonly NetManager net;
        readonly ClientEncryptionLayer layer;
        readonly IPEndPoint address;
        readonly JoinRequest request;
        NetPeer server;
        readonly byte[] sample = new byte[17];
        int me;
        public long Told { get; set; }
        public long Heard { get; set; }
        public bool IsPlaying { get; private set; }

        public Player(RoomAccess entrance)
        {
            (layer, request) = (new(entrance), new(entrance.Room));
            net = new(this, layer) { AutoRecycle = true, IPv6Enabled = false };
            net.StartInManualMode(0);
            address = new(IPAddress.Loopback, int.Parse(entrance.Address[1..]));
            server = net.Connect(address, request.Write(cookie: []));
        }

        public void Step(float milliseconds, bool tells)
        {
            net.PollEvents();
            if (tells && IsPlaying)
            {
                Header.Write(sample, MessageFlags.None, ObjectId.Of(me, 0), 1);
                server.Send(sample, DeliveryMethod.Unreliable);
                Told++;
            }
            net.ManualUpdate(milliseconds);
        }

        void INetEventListener.OnNetworkReceive(NetPeer peer, NetPacketReader reader, byte channel, DeliveryMethod method)
        {
            var message = reader.GetRemainingBytesSpan();
            if (message.Length == RoomClient.Handshake.Length) peer.Send(RoomClient.Handshake, DeliveryMethod.ReliableOrdered);
            else if ((Header.FlagsOf(message) & MessageFlags.OfRoom) == 0) Heard++;
            else if (RoomMessage.TryRead(message, out var news) && news.Word == RoomMessageType.Welcome)
            {
                me = news.Member;
                peer.Send(new RoomMessage(RoomMessageType.Entered, B: 1).ToBytes(), DeliveryMethod.ReliableOrdered);
            }
            else if (news.Word == RoomMessageType.Entered && news.Member == me) IsPlaying = true;
        }

        void INetEventListener.OnPeerConnected(NetPeer peer) => layer.IsConnected = true;

        void INetEventListener.OnPeerDisconnected(NetPeer peer, DisconnectInfo info)
        {
            if (info.Reason == DisconnectReason.ConnectionRejected)
                server = net.Connect(address, request.Write(info.AdditionalData.GetRemainingBytes()));
        }

        void INetEventListener.OnConnectionRequest(ConnectionRequest request) { }
        void INetEventListener.OnNetworkError(IPEndPoint from, SocketError error) { }
        void INetEventListener.OnNetworkReceiveUnconnected(IPEndPoint from, NetPacketReader reader, UnconnectedMessageType type) { }
        void INetEventListener.OnNetworkLatencyUpdate(NetPeer peer, int latency) { }
        public void Stop() => net.Stop();
    }

    public static void Run()
    {
        using var server = new ServerProcess();
        Measure(server.Process, server.Address);
    }

    static void Measure(Process server, ServerAddress address)
    {
        using var line = new ServiceClient(address, TimeSpan.FromMinutes(1));
        var wish = new RoomRequest(RoomAct.Quick, Guest: "P", Mode: "DeathMatch", From: 0, Places: Places);
        var players = new List<Player>();
        var coming = Enumerable.Range(0, Threads).Select(static _ => new ConcurrentQueue<Player>()).ToArray();
        bool ends = false;
        var threads = coming.Select(newcomers => new Thread(() =>
        {
            var mine = new List<Player>();
            for (long last = Environment.TickCount64, next = last; !ends; Thread.Sleep(2))
            {
                if (newcomers.TryDequeue(out var newcomer)) mine.Add(newcomer);
                long now = Environment.TickCount64;
                bool tells = now >= next;
                if (tells) next += 1000 / Samples;
                foreach (var player in mine) player.Step(now - last, tells);
                last = now;
            }
        })).ToList();
        threads.ForEach(static thread => thread.Start());
        for (int i = 0; i < Players; i++)
        {
            players.Add(new(line.Ask<RoomAccess>("POST", "/rooms", wish).Result));
            coming[i % Threads].Enqueue(players[^1]);
        }
        while (players.Exists(static p => !p.IsPlaying)) Thread.Sleep(100);
        players.ForEach(static p => p.Told = p.Heard = 0);
        server.Refresh();
        var (cpu, clock) = (server.TotalProcessorTime, Stopwatch.StartNew());
        Thread.Sleep(lasts);
        server.Refresh();
        double seconds = clock.Elapsed.TotalSeconds, cores = (server.TotalProcessorTime - cpu).TotalSeconds / seconds;
        double told = players.Sum(static p => p.Told), arrived = players.Sum(static p => p.Heard) / told / (Places - 1);
        Console.WriteLine($"{Players} players in rooms of {Places}: {cores:F2} cores, {server.WorkingSet64 / 1e6:F0} MB; "
            + $"each told {told / Players / seconds:F0} samples a second, and {arrived:P0} of them arrived");
        ends = true;
        threads.ForEach(static thread => thread.Join());
        players.ForEach(static p => p.Stop());
    }
}
