/*
 * Runs a server and two games as separate processes, kills them in turn and compares the counts
 * the games printed with those saved at the end. StartServer needs the database to be set before
 * it and sets the address that StartGame passes on, so this order matters. Start records each
 * process in a list, which Dispose uses to end them before it deletes their folder.
 */
using System.Diagnostics;

namespace Tests;

/// <summary>Kills games and the server at random moments while two devices earn money for the same player.</summary>
[Trait("Category", "Process")]
public sealed class CrashTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("zantorix-ending-").FullName;
    readonly List<Process> running = [];
    string database = "", address = "";

    /// <summary>The server keeps its port when it restarts. Systems give ports of this range to no other program.</summary>
    readonly int port = Random.Shared.Next(20_000, 30_000);

    Process Start(string program, params string[] arguments)
    {
        var process = Process.Start(new ProcessStartInfo("dotnet",
            [Path.Combine(AppContext.BaseDirectory, program), .. arguments]) { RedirectStandardOutput = true })!;
        running.Add(process);
        return process;
    }

    Process StartServer()
    {
        string[] shared = database == "" ? [] : ["--database", database];
        var server = Start("Server.dll", ["--local", "--port", $"{port}", "--data", Path.Combine(folder, "server"), .. shared]);
        // Blocks until the server prints its first line, whose last word is the address.
        address = server.StandardOutput.ReadLine()!.Split(' ')[^1];
        return server;
    }

    /// <param name="action"><c>earn</c> or <c>end</c>, see SyncLoop.</param>
    Process StartGame(int device, string action, string? code = null) =>
        Start("SyncLoop.dll", [Path.Combine(folder, $"device {device}"), address, action, .. code is null ? (string[])[] : [code]]);

    [Fact]
    public async Task Confirmed_progress_is_never_lost_or_counted_twice()
    {
        database = await ServerTest.CreateDatabase();
        var server = StartServer();
        var games = new Process[2];
        games[0] = StartGame(0, "earn");
        // The second word is the code that lets the other game join this player, so the games
        // can't start together.
        string code = games[0].StandardOutput.ReadLine()!.Split(' ')[1];
        games[1] = StartGame(1, "earn", code);
        games[1].StandardOutput.ReadLine();

        var (random, confirmed) = (new Random(7), new int[2]);
        // Lines that aren't numbers are skipped. The highest count is kept, so a smaller one after
        // a restart lowers nothing.
        void ReadConfirmed(int device, string line)
        {
            if (int.TryParse(line, out int count)) confirmed[device] = Math.Max(count, confirmed[device]);
        }
        for (int i = 0; i < 6; i++)
        {
            // Rounds 2 and 5 restart the server. Rounds 0, 1, 3 and 4 restart games 0, 1, 1 and 0.
            int device = i % 2;
            ReadConfirmed(device, games[device].StandardOutput.ReadLine()!);  // the game is running
            Thread.Sleep(random.Next(1, 60));
            if (i % 3 == 2)
            {
                server.Kill();
                server.WaitForExit();
                server = StartServer();
                continue;
            }
            // Lines printed before the kill are still in the pipe. They count as confirmed, so
            // they are read before the process is replaced.
            games[device].Kill();
            while (games[device].StandardOutput.ReadLine() is { } line) ReadConfirmed(device, line);
            games[device] = StartGame(device, "earn");
        }
        foreach (var game in games) game.Kill();
        for (int device = 0; device < 2; device++)
            while (games[device].StandardOutput.ReadLine() is { } line) ReadConfirmed(device, line);

        int[] FinalCounts(int device) => [.. StartGame(device, "end").StandardOutput.ReadLine()!.Split(' ').Select(int.Parse)];
        // Device 0 runs again because its first total can't yet include what device 1 sends last.
        // If the devices saved 40 and 25, both totals must be 65.
        int[] first = FinalCounts(0), second = FinalCounts(1), again = FinalCounts(0);
        Assert.True(first[0] >= confirmed[0] && second[0] >= confirmed[1],
            $"confirmed {confirmed[0]} and {confirmed[1]}, saved {first[0]} and {second[0]}");
        Assert.Equal(first[0] + second[0], second[1]);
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
