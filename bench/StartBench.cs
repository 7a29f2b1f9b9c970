using System.Diagnostics;
using System.Text.Json;

namespace Benchmarks;

/// <summary>
/// Separates the start of the game from its steady state: the time until the first picture, and the CPU time of a match without a window,
/// for the first ten minutes and for a bot-second after them, when all code is compiled. A folder after "start" chooses a published game.
/// Without a screen, set SDL_VIDEO_DRIVER=offscreen.
/// </summary>
static class StartBench
{
    const int Starts = 7, Matches = 3, Bots = 8, Beginning = 600, Whole = 1800;

    public static void Run()
    {
        Spread picture = new(), work = new(), beginning = new(), later = new();
        for (int i = 0; i < Starts; i++)
        {
            var report = Play("--mute", "--quit", "0.01");
            picture.Add(report.GetProperty("firstPictureSeconds").GetDouble());
            work.Add(report.GetProperty("firstPictureCpuSeconds").GetDouble());
        }
        Console.WriteLine($"first picture after {picture.Below(50):F2} s, with {work.Below(50):F2} s of CPU time (medians of {Starts})");
        for (int seed = 1; seed <= Matches; seed++)
        {
            double first = PlayMatch(seed, Beginning);
            beginning.Add(first);
            later.Add((PlayMatch(seed, Whole) - first) * 1000 / (Whole - Beginning) / Bots);
        }
        Console.WriteLine($"first {Beginning / 60} minutes of a match: {beginning.Below(50):F1} s of CPU time; "
            + $"a bot-second after them: {later.Below(50):F2} ms (medians of {Matches})");
    }

    /// <summary>Seconds of CPU time for a match of this length.</summary>
    static double PlayMatch(int seed, int seconds) => Play("--headless", "--scene", "RuinKorrid", "--mode", "DeathMatch",
        "--bots", $"{Bots}", "--seed", $"{seed}", "--quit", $"{seconds}").GetProperty("cpuSeconds").GetDouble();

    /// <summary>Runs the game in a new data folder, and returns its report.</summary>
    static JsonElement Play(params string[] arguments)
    {
        string[] words = Environment.GetCommandLineArgs();
        string folder = Directory.CreateTempSubdirectory("zantorix-start-").FullName, report = Path.Combine(folder, "report.json");
        arguments = ["--data", Path.Combine(folder, "data"), "--report", report, .. arguments];
        using (var process = words[^1] != "start" ? Process.Start(Path.Combine(words[^1], "Zantorix"), arguments)
            : Process.Start("dotnet", [Path.Combine(AppContext.BaseDirectory, "Zantorix.dll"), .. arguments])) process.WaitForExit();
        var read = JsonDocument.Parse(File.ReadAllText(report)).RootElement;
        Directory.Delete(folder, true);
        return read;
    }
}
