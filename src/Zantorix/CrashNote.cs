namespace Zantorix;

/// <summary>
/// A mistake of the game's own has ended it. The error output says where; who has started the game by a double click sees none, so the
/// same stands in a file beside what he has saved, for whoever helps him.
/// </summary>
static class CrashNote
{
    const string File = "crash.txt";

    /// <summary>Returns what the player should read.</summary>
    /// <param name="folder">The player's; null when nothing is saved.</param>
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
