using System.Diagnostics;
using System.Runtime.InteropServices;
using Engine;
using Game.Core.Saved;
using Zantorix;

namespace Tests;

/// <summary>Progress is saved however the game ends.</summary>
[Trait("Category", "Process")]
public sealed partial class ExitTests : IDisposable
{
    readonly Run run = new();

    public void Dispose() => run.Dispose();

    [LibraryImport("libc", EntryPoint = "kill")]
    private static partial int SendSignal(int process, int signal);

    /// <summary>As on logout or shutdown.</summary>
    [Fact]
    public void A_termination_signal_saves_the_running_round()
    {
        if (OperatingSystem.IsWindows()) return;
        using var game = run.Start("--scene", "RuinKorrid", "--bots", "8", "--round", "600", "--headless", "--quit", "36000",
            "--report", run.File("report.json"));
        // Minutes into the match, even on a busy machine.
        while (!game.HasExited && game.TotalProcessorTime.TotalSeconds < 8) { Thread.Sleep(50); game.Refresh(); }
        const int terminate = 15;
        Assert.Equal(0, SendSignal(game.Id, terminate));
        string errors = game.StandardError.ReadToEnd();
        game.WaitForExit();
        Assert.True(game.ExitCode == 0, errors);

        var me = run.Report("report.json").GetProperty("players").EnumerateArray().Single(p => p.GetProperty("id").GetInt32() == 1);
        var world = new World();
        world.Storage.SetFolder(run.File("data"));
        Assert.True(world.Storage.Open("preferences").TryLoad<GameData>("gamedata", out var record));
        Assert.Equal((me.GetProperty("kills").GetInt32(), me.GetProperty("deaths").GetInt32()), (record.Kills, record.Deaths));
        world.Storage.Close();
    }

    /// <summary>Errors of the game must not cost progress.</summary>
    [DrawnFact]
    public void An_error_saves_the_running_match()
    {
        if (!File.Exists("/dev/full")) return;
        using var game = run.Start("--scene", "RuinKorrid", "--picture", "6:/dev/full", "--quit", "9");
        string errors = game.StandardError.ReadToEnd();
        game.WaitForExit();
        Assert.Equal(2, game.ExitCode);
        Assert.Contains("/dev/full", Assert.Single(errors.Trim().Split('\n')));
        Assert.NotEmpty(Directory.GetFiles(run.File("data"), "preferences-*"));
    }

    /// <summary>During a match, players don't see the message that the game can't save.</summary>
    [Fact]
    public void Players_read_at_the_exit_that_their_progress_is_not_saved()
    {
        string folder = run.File("data");
        Session Start()
        {
            var session = new Session(Options.Read(["--data", folder, "--scene", "RuinKorrid", "--headless", "--quit", "9"]));
            session.Prepare();
            session.World.Step(.02f);
            return session;
        }

        Start().Close();
        foreach (string file in Directory.GetFiles(folder, "*.dat")) Directory.CreateDirectory(file + ".next"); // as on a full disk
        Assert.Contains("couldn't be saved", Assert.Throws<IOException>(Start().Close).Message);
    }

    /// <summary>As when the messages go to a log file and the disk is full.</summary>
    [Fact]
    public void The_game_continues_if_its_messages_cannot_be_written()
    {
        if (!File.Exists("/dev/full")) return;
        Directory.CreateDirectory(run.File("data/in-use"));       // in place of the lock file, so the game warns that it can't save
        string game = Path.Combine(AppContext.BaseDirectory, "Zantorix.dll");
        using var shell = Process.Start("sh", ["-c", "dotnet \"$@\" 2>/dev/full", "sh", game, "--data", run.File("data"), "--headless",
            "--quit", "1"]);
        shell.WaitForExit();
        Assert.Equal(0, shell.ExitCode);
    }
}
