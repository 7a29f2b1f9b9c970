/*
 * Runs a host and a guest process over the loopback address, waits for both, then reads their
 * reports. The host quits after 40 seconds and the guest after 52, so the guest must notice that
 * its host has left.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;

namespace Tests;

/// <summary>Two copies of the game on one computer.</summary>
public sealed class TogetherTests : IDisposable
{
    /// <summary>
    /// Each copy needs its own folder, as both write a report.json and keep data there.
    /// </summary>
    readonly Run one = new(), two = new();

    public void Dispose()
    {
        one.Dispose();
        two.Dispose();
    }

    static int FreePort()
    {
        // Binding to port 0 lets the system pick an unused UDP port. The socket closes on return,
        // which frees the port for the host.
        using var socket = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        socket.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        return ((IPEndPoint)socket.LocalEndPoint!).Port;
    }

    /// <summary>As long as both are in it, whatever the line loses.</summary>
    [Fact]
    public void They_play_a_match_and_tell_the_same_of_it_and_who_is_left_alone_knows_why()
    {
        string place = $"127.0.0.1:{FreePort()}", line = "5,2,80";
        using var host = one.Start("--lan", "host", "--server", place, "--line", line, "--people", "2", "--bots", "8", "--round", "0.15",
            "--headless",
            "--quit", "40", "--report", one.File("report.json"));
        using var guest = two.Start("--lan", "join", "--server", place, "--line", line, "--bots", "8", "--headless", "--quit", "52",
            "--report", two.File("report.json"));
        foreach (var game in (ReadOnlySpan<Process>)[host, guest])
        {
            // Reading to the end comes before waiting: a game that fills the pipe would block on
            // writing and never exit.
            string said = game.StandardError.ReadToEnd();
            game.WaitForExit();
            Assert.True(game.ExitCode == 0, said);
        }
        var (first, second) = (one.Report("report.json"), two.Report("report.json"));
        // Eight players in all, with --bots 8 and two members: people take places among the eight
        // instead of adding to them.
        Assert.Equal((8, 2), (first.GetProperty("players").GetArrayLength(),
            first.GetProperty("network").GetProperty("members").GetInt32()));
        Assert.True(first.GetProperty("rounds").GetInt32() > 0);
        Assert.Equal("HostLeft", second.GetProperty("network").GetProperty("ended").GetString());
    }
}
