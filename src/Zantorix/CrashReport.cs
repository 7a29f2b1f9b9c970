using System.Reflection;

namespace Zantorix;

/// <summary>
/// Crash report. Writes the exception to the error output and to <c>crash.txt</c> in the player's data folder, since the game is usually
/// started without a console.
/// </summary>
static class CrashReport
{
    const string FileName = "crash.txt";

    /// <summary>Version and commit, such as "1.0.0+4f2a…".</summary>
    static string Build => typeof(CrashReport).Assembly.GetCustomAttribute<AssemblyInformationalVersionAttribute>()!.InformationalVersion;

    /// <summary>Writes the report and returns the message for the player.</summary>
    /// <param name="folder">The player's data folder, or null if nothing is saved.</param>
    public static string Write(Exception exception, string? folder)
    {
        string message = $"The game crashed: {exception.Message}";
        ErrorOutput.Write(exception);
        if (folder is null) return message;
        string path = Path.Combine(folder, FileName);
        try { File.WriteAllText(path, $"{DateTime.Now:yyyy-MM-dd HH:mm}, Zantorix {Build}, {Environment.OSVersion}\n{exception}\n"); }
        catch (Exception refused) when (refused is IOException or UnauthorizedAccessException) { return message; }
        return $"{message}\nDetails are in {path}.";
    }
}
