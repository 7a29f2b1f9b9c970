namespace Engine.Storage;

/// <summary>What a file holds is no longer what was written.</summary>
public sealed class DamagedFileException(string message, Exception? cause = null) : Exception(message, cause);

/// <summary>
/// Files that survive whatever ends the program: the new one is complete on the disk before it takes the old one's place, and
/// the old one is kept beside it.
/// </summary>
public static class SafeFile
{
    static string Next(string path) => path + ".next";
    static string Previous(string path) => path + ".previous";

    public static void Write(string path, ReadOnlySpan<byte> content, bool ownerOnly = false)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write, Share = FileShare.None };
        if (ownerOnly && !OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var file = new FileStream(Next(path), options))
        {
            file.Write(content);
            file.Flush(flushToDisk: true);
        }
        // There are two whole files at any moment; to let the system replace one would take the one before away for a while.
        if (File.Exists(path)) File.Move(path, Previous(path), overwrite: true);
        File.Move(Next(path), path);
    }

    /// <summary>
    /// Reads the file, or the one before it when it is missing or damaged. A damaged one is set aside under a dated name, never
    /// overwritten, and reported. False when there is none that can be read.
    /// </summary>
    /// <remarks>Where the file is missing, the next one may be whole and only not have got its name yet.</remarks>
    public static bool TryRead<T>(string path, Func<byte[], T> parse, Action<string> report, out T? value)
    {
        string damaged = "";
        foreach (string candidate in (ReadOnlySpan<string>)[File.Exists(path) ? path : Next(path), Previous(path)])
        {
            if (!File.Exists(candidate)) continue;
            try
            {
                value = parse(File.ReadAllBytes(candidate));
                if (damaged != "") report(damaged + "The previous save was restored.");
                return true;
            }
            catch (DamagedFileException damage) { if (candidate != Next(path)) damaged += SetAside(candidate, damage.Message); }
        }
        if (damaged != "") report(damaged);
        value = default;
        return false;
    }

    /// <summary>A damaged file makes room under a dated name: somebody may still get something out of it. Says so.</summary>
    public static string SetAside(string path, string damage)
    {
        string aside = $"{path}.damaged-{DateTime.UtcNow:yyyyMMdd-HHmmss-fff}";
        File.Move(path, aside);
        return $"{Path.GetFileName(path)} is damaged: {damage}. It was renamed to {Path.GetFileName(aside)}. ";
    }
}
