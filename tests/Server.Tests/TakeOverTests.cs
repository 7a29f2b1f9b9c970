using System.Diagnostics;
using Network.Service;

namespace Tests;

/// <summary>A game has started the local server, and then somebody starts a server for others on the same computer.</summary>
[Trait("Category", "Process")]
public sealed class TakeOverTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("zantorix-folder-").FullName;
    readonly List<Process> running = [];

    (Process Process, ServerAddress? Address) Start(params string[] options)
    {
        var process = Process.Start(new ProcessStartInfo("dotnet",
            [Path.Combine(AppContext.BaseDirectory, "Server.dll"), "--data", folder, "--port", "0", .. options])
            { RedirectStandardOutput = true, WorkingDirectory = folder })!;
        running.Add(process);
        return (process, ServerAddress.Read(process.StandardOutput.ReadLine()?.Split(' ')[^1] ?? ""));
    }

    [Fact]
    public async Task Games_on_this_computer_keep_their_accounts_on_the_new_server()
    {
        using var key = System.Security.Cryptography.ECDsa.Create(System.Security.Cryptography.ECCurve.NamedCurves.nistP256);
        async Task<string> PlayerAt(ServerAddress address)
        {
            using var client = new ServiceClient(address, ServerTest.Timeout);
            return (await client.SignIn(key, begins: running.Count == 1)).Player;
        }
        var local = Start("--local");
        string player = await PlayerAt(LocalServerFile.Find(folder)!);
        var open = Start();
        Assert.True(local.Process.WaitForExit(ServerTest.Timeout));
        Assert.Equal((0, open.Address!.Port), (local.Process.ExitCode, LocalServerFile.Find(folder)!.Port));
        Assert.Equal(player, await PlayerAt(LocalServerFile.Find(folder)!));

        var other = Start("--local");                             // by another game
        Assert.True(other.Process.WaitForExit(ServerTest.Timeout));
        Assert.Equal((null, open.Address.Port), (other.Address, LocalServerFile.Find(folder)!.Port));
    }

    /// <summary>While it runs, Windows doesn't let players update or delete the game.</summary>
    [Fact]
    public void The_server_that_a_game_has_started_stops_with_it()
    {
        var game = Start("--data", Path.Combine(folder, "game")).Process; // any program
        var server = Start("--local", "--idle", "3600", "--game", $"{game.Id}").Process;
        game.Kill();
        Assert.True(server.WaitForExit(ServerTest.Timeout));
        Assert.Equal(0, server.ExitCode);
    }

    /// <summary>
    /// The web framework's settings aren't options of the server, and watching them would include all folders beside them.
    /// </summary>
    [Fact]
    public void Files_of_other_programs_in_the_working_directory_are_ignored()
    {
        File.WriteAllText(Path.Combine(folder, "appsettings.json"), "settings of another program");
        Assert.NotNull(Start().Address);
    }

    /// <summary>Games on this computer would otherwise still offer to play online.</summary>
    [Fact]
    public void Closing_the_terminal_window_stops_the_server_properly()
    {
        if (OperatingSystem.IsWindows() || IsStartedByNohup) return; // Windows has no command that closes it
        var server = Start().Process;
        Assert.NotNull(LocalServerFile.FindForOthers(folder));
        Process.Start("kill", ["-HUP", $"{server.Id}"]).WaitForExit();
        Assert.True(server.WaitForExit(ServerTest.Timeout));
        Assert.Equal((0, null), (server.ExitCode, LocalServerFile.FindForOthers(folder)));
    }

    /// <summary>The server then goes on without its terminal, like all programs that a test starts.</summary>
    static bool IsStartedByNohup => File.Exists("/proc/self/status") && File.ReadLines("/proc/self/status")
        .Any(static line => line.StartsWith("SigIgn", StringComparison.Ordinal) && "13579bdf".Contains(line[^1]));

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
