namespace Network.Service;

/// <summary>
/// File with the address of the server in this folder, for games on this computer. They trust the key in it, since only this user can write
/// to the folder.
/// </summary>
public sealed class LocalServerFile : IDisposable
{
    readonly string file, text;

    LocalServerFile(string file, string text) => (this.file, this.text) = (file, text);

    /// <summary>Default data folder. Games start their local server there, so a server for others has the same players.</summary>
    public static string Folder => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
            "Zantorix", "server");

    /// <summary>Each protocol version has its own file and server.</summary>
    static string FileIn(string folder) => Path.Combine(folder, $"address-{Limits.Version}");

    /// <summary>While this file exists, the local server has to stop.</summary>
    static string RequestIn(string folder) => FileIn(folder) + ".stop";

    /// <summary>Prevents another server in this folder. Returns null if one is running.</summary>
    public static IDisposable? Lock(string folder)
    {
        Directory.CreateDirectory(folder);
        try { return new FileStream(FileIn(folder) + ".lock", FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
        catch (IOException) { return null; }
    }

    /// <summary>
    /// Does the same for a server that others can use. A local server that games have started makes room for it. Returns null if the
    /// running server isn't one of these.
    /// </summary>
    public static async Task<IDisposable?> TakeOver(string folder)
    {
        const int timeout = 15_000, interval = 100, start = 3000;
        IDisposable? taken = null;
        for (int waited = 0; waited < timeout && (taken = Lock(folder)) is null; waited += interval)
        {
            // A local server that is starting hasn't replaced the file of a server that was killed.
            if (waited >= start && FindForOthers(folder) is not null) break;
            File.WriteAllText(RequestIn(folder), "");              // repeated, since a game may just have started another one
            await Task.Delay(interval).ConfigureAwait(false);
        }
        File.Delete(RequestIn(folder));
        return taken;
    }

    /// <summary>Returns when another server takes over the folder.</summary>
    public async Task WaitForTakeOver() { while (!File.Exists(file + ".stop")) await Task.Delay(200).ConfigureAwait(false); }

    /// <param name="forOthers">Address for players on other computers; null if the server is only for this one.</param>
    public static LocalServerFile Put(string folder, ServerAddress address, ServerAddress? forOthers)
    {
        var sign = new LocalServerFile(FileIn(folder), $"{address}\n{forOthers}");
        File.Delete(RequestIn(folder));                           // from a server that was killed while it was waiting
        File.WriteAllText(sign.file + ".next", sign.text);
        File.Move(sign.file + ".next", sign.file, overwrite: true);
        return sign;
    }

    /// <summary>Returns the address of the local server, or null if there is no file. The server may have stopped.</summary>
    public static ServerAddress? Find(string folder) => ReadLine(folder, 0);

    /// <summary>Returns the address of the same server for players on other computers, or null if they can't reach it.</summary>
    public static ServerAddress? FindForOthers(string folder) => ReadLine(folder, 1);

    static ServerAddress? ReadLine(string folder, int line)
    {
        try { return File.ReadAllText(FileIn(folder)).Split('\n').ElementAtOrDefault(line) is { } text ? ServerAddress.Read(text) : null; }
        catch (Exception none) when (none is IOException or UnauthorizedAccessException) { return null; }
    }

    public void Dispose() { if (File.Exists(file) && File.ReadAllText(file) == text) File.Delete(file); }
}
