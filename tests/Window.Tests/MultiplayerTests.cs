using System.Diagnostics;
using System.Net;
using System.Net.Sockets;

namespace Tests;

[CollectionDefinition("Real time", DisableParallelization = true)]
public sealed class RealTimeTests;

/// <summary>Several game processes on one computer. They play in real time, so no other tests may run beside them.</summary>
[Trait("Category", "Process"), Collection("Real time")]
public sealed class MultiplayerTests : IDisposable
{
    readonly string home = Directory.CreateTempSubdirectory("zantorix-home-").FullName;
    readonly List<(Run Run, Process Game)> all = [];

    public void Dispose()
    {
        foreach (var (run, game) in all)
        {
            if (!game.HasExited) game.Kill();
            game.WaitForExit();
            game.Dispose();
            run.Dispose();
        }
        try { Directory.Delete(home, true); }
        catch (IOException) { }                                   // the local server exits later
    }

    static int FreePort()
    {
        using var socket = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        socket.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        return ((IPEndPoint)socket.LocalEndPoint!).Port;
    }

    /// <summary>Starts a game process that hosts or joins a match of two players.</summary>
    void Start(string mode, params string[] connection)
    {
        var run = new Run();
        all.Add((run, run.Start([.. connection, "--mode", mode, "--people", "2", "--bots", "8", "--round", "0.15", "--headless",
            "--quit", "600", "--report", run.File("report.json")], home)));
    }

    /// <summary>
    /// On the local network over a poor connection, and online through the server that the first copy starts. How fast this computer is
    /// doesn't matter: the simulation checks that devices agree, with its own clock.
    /// </summary>
    [Fact]
    public void Copies_of_the_game_play_together_and_report_a_lost_host()
    {
        string[] lan = ["--server", $"127.0.0.1:{FreePort()}", "--line", "5,2,80"];
        Start("TeamdeathMatch", ["--lan", "host", "--rounds", "1", .. lan]);
        Start("TeamdeathMatch", ["--lan", "join", .. lan]);
        for (int i = 0; i < 2; i++) Start("SurvivalMatch", "--online", "together", "--rounds", "1");
        foreach (var (_, game) in all)
        {
            string errors = game.StandardError.ReadToEnd();
            game.WaitForExit();
            Assert.True(game.ExitCode == 0, errors);
        }
        var reports = all.ConvertAll(static game => game.Run.Report("report.json"));
        Assert.Equal("HostLeft", reports[1].GetProperty("network").GetProperty("ended").GetString());
        reports.RemoveAt(1);
        Assert.All(reports, static report => Assert.Equal(1, report.GetProperty("results").GetArrayLength()));
    }
}
