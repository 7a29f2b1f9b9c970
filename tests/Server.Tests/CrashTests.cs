using System.Diagnostics;

namespace Tests;

/// <summary>Kills games and the server at random moments while two devices earn money for the same player.</summary>
[Trait("Category", "Process")]
public sealed class CrashTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("zantorix-ending-").FullName;
    readonly List<Process> running = [];
    string database = "", address = "";

    Process Start(string program, params string[] arguments)
    {
        var process = Process.Start(new ProcessStartInfo("dotnet",
            [Path.Combine(AppContext.BaseDirectory, program), .. arguments]) { RedirectStandardOutput = true })!;
        running.Add(process);
        return process;
    }

    /// <summary>Starts the server, after the first time on the same port.</summary>
    Process StartServer()
    {
        string port = address == "" ? "0" : address.Split('#')[0].Split(':')[1];
        string[] shared = database == "" ? [] : ["--database", database];
        var server = Start("Server.dll", ["--local", "--port", port, "--data", Path.Combine(folder, "server"), .. shared]);
        address = server.StandardOutput.ReadLine()!.Split(' ')[^1].Replace("HOST", "127.0.0.1");
        return server;
    }

    Process StartGame(int computer, string what, string? code = null) =>
        Start("SyncLoop.dll", [Path.Combine(folder, $"computer {computer}"), address, what, .. code is null ? (string[])[] : [code]]);

    [Fact]
    public async Task Confirmed_progress_is_never_lost_or_counted_twice()
    {
        database = await ServerTest.MakeDatabase();
        var server = StartServer();
        var games = new Process[2];
        games[0] = StartGame(0, "earn");
        string code = games[0].StandardOutput.ReadLine()!.Split(' ')[1];
        games[1] = StartGame(1, "earn", code);
        games[1].StandardOutput.ReadLine();

        var (random, confirmed) = (new Random(7), new int[2]);
        int Confirmed(int computer, string line) =>
            confirmed[computer] = int.TryParse(line, out int count) ? Math.Max(count, confirmed[computer]) : confirmed[computer];
        for (int i = 0; i < 6; i++)
        {
            int one = i % 2;
            Confirmed(one, games[one].StandardOutput.ReadLine()!);  // the game is running
            Thread.Sleep(random.Next(1, 60));
            if (i % 3 == 2)
            {
                server.Kill();
                server.WaitForExit();
                server = StartServer();
                continue;
            }
            games[one].Kill();
            while (games[one].StandardOutput.ReadLine() is { } line) Confirmed(one, line);
            games[one] = StartGame(one, "earn");
        }
        foreach (var game in games) game.Kill();
        for (int one = 0; one < 2; one++) while (games[one].StandardOutput.ReadLine() is { } line) Confirmed(one, line);

        int[] Settle(int computer) => [.. StartGame(computer, "end").StandardOutput.ReadLine()!.Split(' ').Select(int.Parse)];
        int[] first = Settle(0), second = Settle(1), again = Settle(0);
        // Both start counting at the gun of a new player.
        const int Gun = 22;
        Assert.True(first[0] >= confirmed[0] && second[0] >= confirmed[1],
            $"confirmed {confirmed[0]} and {confirmed[1]}, left {first[0]} and {second[0]}");
        Assert.Equal(first[0] - Gun + second[0] - Gun, second[1]);
        Assert.Equal(second[1], again[1]);
    }

    public void Dispose()
    {
        foreach (var process in running)
        {
            if (!process.HasExited) process.Kill();
            process.WaitForExit();
            process.Dispose();
        }
        Directory.Delete(folder, true);
    }
}
