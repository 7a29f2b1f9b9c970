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

    /// <summary>Starts a game process that hosts or joins a match.</summary>
    void Start(string mode, int players, params string[] connection)
    {
        var run = new Run();
        all.Add((run, run.Start([.. connection, "--mode", mode, "--people", $"{players}", "--bots", "8", "--round", "0.15", "--headless",
            "--quit", "200", "--report", run.File("report.json")], home)));
    }

    /// <summary>On the local network over a poor connection, and online through the server that the first copy starts.</summary>
    [Fact]
    public void Copies_of_the_game_agree_on_a_match_and_report_a_lost_host()
    {
        const int onLan = 4, online = 3;
        string[] lan = ["--server", $"127.0.0.1:{FreePort()}", "--line", "5,2,80"];
        Start("TeamdeathMatch", onLan, ["--lan", "host", "--rounds", "1", .. lan]);
        for (int i = 1; i < onLan; i++) Start("TeamdeathMatch", onLan, ["--lan", "join", .. lan]);
        for (int i = 0; i < online; i++) Start("SurvivalMatch", online, "--online", "together", "--rounds", "1");
        foreach (var (_, game) in all)
        {
            string errors = game.StandardError.ReadToEnd();
            game.WaitForExit();
            Assert.True(game.ExitCode == 0, errors);
        }
        var reports = all.ConvertAll(static game => game.Run.Report("report.json"));
        Assert.All(reports.Take(onLan).Skip(1), static guest =>
            Assert.Equal("HostLeft", guest.GetProperty("network").GetProperty("ended").GetString()));
        string[] firstRound = [.. reports.Select(static report => report.GetProperty("results")[0].GetRawText())];
        Assert.All(firstRound[..onLan], result => Assert.Equal(firstRound[0], result));
        Assert.All(firstRound[onLan..], result => Assert.Equal(firstRound[onLan], result));
        Assert.Equal(8, reports[0].GetProperty("players").GetArrayLength());
    }
}
