using System.Diagnostics;
using System.Text.Json;
using SkiaSharp;

namespace Tests;

/// <summary>A test that draws. It needs an OpenGL driver and runs only with ZANTORIX_DRAW=1.</summary>
public sealed class DrawnFactAttribute : FactAttribute
{
    public DrawnFactAttribute()
    {
        if (Environment.GetEnvironmentVariable("ZANTORIX_DRAW") != "1") Skip = "draws: set ZANTORIX_DRAW=1 where there is an OpenGL driver";
    }
}

/// <summary>Runs the program offscreen and reads its output.</summary>
public sealed class Run : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("zantorix-run-").FullName;

    public void Dispose() => Directory.Delete(folder, true);

    public string File(string name) => Path.Combine(folder, name);
    public static string Script(string name) => Path.Combine(AppContext.BaseDirectory, "Scripts", name);

    /// <summary>Waits for the program to exit. Logged errors are failures.</summary>
    public void Play(params string[] arguments)
    {
        using var process = Start(arguments);
        string errors = process.StandardError.ReadToEnd();
        process.WaitForExit();
        Assert.True(process.ExitCode == 0, errors);
    }

    public Process Start(params string[] arguments) => Start(arguments, home: null);

    /// <param name="home">Folder in which games find the local server and fonts. Default: the user's own.</param>
    public Process Start(string[] arguments, string? home)
    {
        string program = Path.Combine(AppContext.BaseDirectory, "Zantorix.dll");
        var start = new ProcessStartInfo("dotnet",
            [program, "--mute", "--data", File("data"), .. arguments]) { RedirectStandardError = true };
        start.Environment["SDL_VIDEO_DRIVER"] = "offscreen";
        if (home is not null) start.Environment["HOME"] = start.Environment["XDG_DATA_HOME"] = home;
        return Process.Start(start)!;
    }

    /// <summary>Fails if a screenshot is missing or has so few colours that it must be blank.</summary>
    public void AssertShowsSomething(string picture)
    {
        using var bitmap = SKBitmap.Decode(File(picture));
        Assert.True(bitmap is not null, $"{picture} is missing");
        var colours = new HashSet<SKColor>();
        for (int y = 0; y < bitmap!.Height; y += 5) for (int x = 0; x < bitmap.Width; x += 5) colours.Add(bitmap.GetPixel(x, y));
        Assert.True(colours.Count > 300, $"{picture} has {colours.Count} colours");
    }

    public JsonElement Report(string name) => JsonDocument.Parse(System.IO.File.ReadAllText(File(name))).RootElement;
}
