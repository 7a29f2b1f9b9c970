namespace Engine.Storage;

/// <summary>The content of a file is damaged.</summary>
public sealed class DamagedFileException(string message, Exception? cause = null) : Exception(message, cause);

/// <summary>Crash-safe file writes. The new file is complete on disk before it replaces the old one, which is kept as a backup.</summary>
public static class SafeFile
{
    const int LongestUse = 2000, RetryInterval = 20;              // in milliseconds

    static string Next(string path) => path + ".next";
    static string Previous(string path) => path + ".previous";

    public static void Write(string path, ReadOnlySpan<byte> content, bool ownerOnly = false)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write, Share = FileShare.None };
        if (ownerOnly && !OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var file = WhenFree(() => new FileStream(Next(path), options)))
        {
            file.Write(content);
            file.Flush(flushToDisk: true);
        }
        // Two complete files exist at any time. A replace by the system would remove the backup for a moment.
        if (File.Exists(path)) Rename(path, Previous(path));
        Rename(Next(path), path);
    }

    static void Rename(string from, string to) => WhenFree(() =>
    {
        File.Move(from, to, overwrite: true);
        return true;
    });

    public static byte[] Read(string path) => WhenFree(() => File.ReadAllBytes(path));

    /// <summary>
    /// Repeats an action while another program uses the file. Virus scanners, backups and search open new files for a moment, and Windows
    /// then refuses to rename them.
    /// </summary>
    static T WhenFree<T>(Func<T> action)
    {
        for (long start = Environment.TickCount64; ; Thread.Sleep(RetryInterval))
        {
            try { return action(); }
            catch (Exception refused) when (IsInUse(refused) && Environment.TickCount64 - start < LongestUse) { }
        }
    }

    static bool IsInUse(Exception refused)
    {
        const int sharingViolation = 32, lockViolation = 33, wouldBlock = 11;
        int error = refused.HResult & 0xffff;
        return OperatingSystem.IsWindows() ? refused is UnauthorizedAccessException || error is sharingViolation or lockViolation
            : error == wouldBlock;
    }

    /// <summary>
    /// Reads a file, or its backup if it is missing or damaged. Damaged files are renamed with a date, never overwritten, and
    /// reported. Returns false if no readable file exists.
    /// </summary>
    /// <remarks>If the file is missing, the program may have stopped just before renaming the new version, which is then read.</remarks>
    public static bool TryRead<T>(string path, Func<byte[], T> parse, Action<FormattableString> report, out T? value)
    {
        string file = Path.GetFileName(path), aside = "";
        foreach (string candidate in (ReadOnlySpan<string>)[File.Exists(path) ? path : Next(path), Previous(path)])
        {
            if (!File.Exists(candidate)) continue;
            try
            {
                value = parse(Read(candidate));
                if (aside != "") report($"{file} is damaged. It was renamed to {aside}, and the previous save was restored.");
                return true;
            }
            catch (DamagedFileException) { if (candidate != Next(path)) aside = SetAside(candidate); }
        }
        if (aside != "") report($"{file} is damaged. It was renamed to {aside}.");
        value = default;
        return false;
    }

    /// <summary>Renames a damaged file with a date, so that its data can still be rescued. Returns the new name.</summary>
    public static string SetAside(string path)
    {
        string aside = $"{path}.damaged-{DateTime.UtcNow:yyyyMMdd-HHmmss-fff}";
        Rename(path, aside);
        return Path.GetFileName(aside);
    }
}
