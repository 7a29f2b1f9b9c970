using System.Buffers.Binary;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Network.Service;

namespace Benchmarks;

/// <summary>Measures how much movement still arrives in time while strangers or members of the same room attack the server.</summary>
static class FloodBench
{
    const int DatagramsPerSecond = 50_000;

    sealed record Target(ServiceClient Service, int Port, CancellationToken Ends);

    static readonly (string Name, Action<Target> Attack)[] attacks =
    [
        ("no attack", static _ => { }),
        ("random datagrams", static target => SendDatagrams(target, static datagram => datagram[0] = 0)),
        ("invalid tickets", static target => SendDatagrams(target, static datagram => WriteTicket(datagram, []))),
        ("tickets with a wrong signature", SendForgedTickets),
        ("a member who floods the room", FloodRoom),
        ("a member who acknowledges nothing", IgnoreRoom),
        ("a member who sends what is allowed", SendAllowed),
        ("members who never finish a message", SendFragments),
        ("unreadable join requests", SendBrokenRequests),
        ("clients that connect, but never join", ConnectOnly),
        ("no attack", static _ => { }),
    ];

    public static void Run()
    {
        using var server = new ServerProcess();
        using var service = new ServiceClient(server.Address, TimeSpan.FromMinutes(1));
        using var players = new RoomPlayers(server, count: 6, perRoom: 6);
        int port = PortOf(RoomPlayers.QuickPlay(service));
        foreach (var (name, attack) in attacks)
        {
            using var ends = new CancellationTokenSource();
            var attacker = Task.Run(() => attack(new(service, port, ends.Token)));
            Console.WriteLine($"{name,-34} {players.Measure(TimeSpan.FromSeconds(10))}, {server.Process.WorkingSet64 / 1e6:F0} MB");
            ends.Cancel();
            attacker.Wait();
        }
    }

    static int PortOf(RoomAccess access) => int.Parse(access.Address[1..]);

    // ---- strangers ----

    static void SendDatagrams(Target target, Action<byte[]> prepare)
    {
        using var socket = new UdpClient();
        socket.Connect(IPAddress.Loopback, target.Port);
        byte[] datagram = new byte[600];
        var clock = Stopwatch.StartNew();
        for (long sent = 0; !target.Ends.IsCancellationRequested; sent++)
        {
            while (sent > clock.Elapsed.TotalSeconds * DatagramsPerSecond) Thread.Sleep(1);
            Random.Shared.NextBytes(datagram.AsSpan(0, 200));
            prepare(datagram);
            socket.Send(datagram);
        }
    }

    /// <summary>Makes a datagram look like the first one of a client, which begins with its ticket.</summary>
    static void WriteTicket(byte[] datagram, byte[] ticket)
    {
        datagram[0] = 1;
        BinaryPrimitives.WriteUInt16LittleEndian(datagram.AsSpan(1), (ushort)Math.Max(100, ticket.Length));
        ticket.CopyTo(datagram, 3);
    }

    static void SendForgedTickets(Target target)
    {
        byte[] ticket = RoomPlayers.QuickPlay(target.Service).Ticket;
        SendDatagrams(target, datagram =>
        {
            Random.Shared.NextBytes(ticket.AsSpan(^8..));
            WriteTicket(datagram, ticket);
        });
    }

    // ---- members ----

    static RoomPlayer Join(Target target)
    {
        var member = new RoomPlayer(RoomPlayers.QuickPlay(target.Service));
        while (!member.IsPlaying && !member.IsRejected && !target.Ends.IsCancellationRequested) Wait(member);
        return member;
    }

    static void SendAllowed(Target target)
    {
        const int perSecond = 580;
        var member = Join(target);
        var clock = Stopwatch.StartNew();
        for (int sent = 0; !target.Ends.IsCancellationRequested; member.Update(1))
            while (sent < clock.Elapsed.TotalSeconds * perSecond)
            {
                member.SendMessage(length: 6);
                sent++;
            }
        member.Stop();
    }

    static void SendFragments(Target target)
    {
        List<RoomPlayer> members = [.. Enumerable.Range(0, 24).Select(_ =>
            new RoomPlayer(RoomPlayers.QuickPlay(target.Service), change: static layer => new Attacks.FragmentLayer(layer)))];
        for (; !target.Ends.IsCancellationRequested; Thread.Sleep(1))
            foreach (var member in members)
            {
                if (member.IsPlaying) for (int i = 0; i < 4; i++) member.SendMessage(length: 900);
                member.Update(1);
            }
        members.ForEach(static member => member.Stop());
    }

    // ---- clients that don't join ----

    static void SendBrokenRequests(Target target)
    {
        const int perSecond = 1000;
        var access = RoomPlayers.QuickPlay(target.Service);
        var channel = new EncryptedChannel(access.Key, isServer: false, access.Ticket);
        byte[] request = Attacks.BrokenJoinRequest(), datagram = new byte[2000];
        var clock = Stopwatch.StartNew();
        for (int sent = 0; !target.Ends.IsCancellationRequested; Thread.Sleep(1))
            for (; sent < clock.Elapsed.TotalSeconds * perSecond; sent++)
                Attacks.SendFromElsewhere(datagram.AsSpan(0, channel.Encrypt(request, datagram)), target.Port);
    }

    static void ConnectOnly(Target target)
    {
        var clients = new List<RoomPlayer>();
        while (!target.Ends.IsCancellationRequested)
        {
            if (clients.Count < 1000) clients.Add(new(RoomPlayers.QuickPlay(target.Service)) { Joins = false });
            foreach (var client in clients) client.Update(1);
        }
        clients.ForEach(static client => client.Stop());
    }

    static void Wait(RoomPlayer member, bool receives = true)
    {
        Thread.Sleep(1);
        member.Update(1, receives);
    }

    /// <summary>Sends as many messages as possible, and joins again when it is disconnected.</summary>
    static void FloodRoom(Target target)
    {
        while (!target.Ends.IsCancellationRequested)
        {
            var member = Join(target);
            for (; !member.IsRejected && !target.Ends.IsCancellationRequested; Wait(member))
                for (int i = 0; i < 20; i++) member.SendMessage(length: 900);
            member.Stop();
        }
    }

    static void IgnoreRoom(Target target)
    {
        var silent = Join(target);
        var speaker = Join(target);
        while (!target.Ends.IsCancellationRequested)
        {
            speaker.SendMessage(length: 60);
            Wait(speaker);
            Wait(silent, receives: false);
        }
        silent.Stop();
        speaker.Stop();
    }
}
