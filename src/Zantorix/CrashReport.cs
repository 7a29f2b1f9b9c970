namespace Zantorix;

/// <summary>
/// Crash report. Writes the exception to the error output and to <c>crash.txt</c> in the player's data folder, since the game is usually
/// started without a console.
/// </summary>
static class CrashReport
{
    const string File = "crash.txt";

    /// <summary>Writes the report and returns the message for the player.</summary>
    /// <param name="folder">The player's data folder, or null if nothing is saved.</param>
    public static string Write(Exception mistake, string? folder)
    {
        string words = $"The game crashed: {mistake.Message}";
        Console.Error.WriteLine(mistake);
        if (folder is null) return words;
        string file = Path.Combine(folder, File);
        try { System.IO.File.WriteAllText(file, $"{DateTime.Now:yyyy-MM-dd HH:mm}, {Environment.OSVersion}\n{mistake}\n"); }
        catch (Exception refused) when (refused is IOException or UnauthorizedAccessException) { return words; }
        return $"{words}\nDetails are in {file}.";
    }
}
