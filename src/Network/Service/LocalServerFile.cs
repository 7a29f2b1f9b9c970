namespace Network.Service;

/// <summary>
/// File with the address of the server that runs for this computer only. Games trust the key in it, since only this user can write to the
/// folder.
/// </summary>
public sealed class LocalServerFile : IDisposable
{
    readonly string file, text;

    LocalServerFile(string file, string text) => (this.file, this.text) = (file, text);

    /// <summary>Data folder of the local server.</summary>
    public static string Folder => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
            "Zantorix", "server");

    /// <summary>Each protocol version has its own file and server.</summary>
    static string FileIn(string folder) => Path.Combine(folder, $"address-{Limits.Version}");

    /// <summary>Prevents a second local server. Returns null if one is running.</summary>
    public static IDisposable? Lock(string folder)
    {
        Directory.CreateDirectory(folder);
        try { return new FileStream(FileIn(folder) + ".lock", FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
        catch (IOException) { return null; }
    }

    public static LocalServerFile Put(string folder, ServerAddress address)
    {
        var sign = new LocalServerFile(FileIn(folder), address.ToString());
        File.WriteAllText(sign.file + ".next", sign.text);
        File.Move(sign.file + ".next", sign.file, overwrite: true);
        return sign;
    }

    /// <summary>Returns the address of the local server, or null if there is no file. The server may have stopped.</summary>
    public static ServerAddress? Find(string folder)
    {
        try { return ServerAddress.Read(File.ReadAllText(FileIn(folder))); }
        catch (Exception none) when (none is IOException or UnauthorizedAccessException) { return null; }
    }

    public void Dispose() { if (File.Exists(file) && File.ReadAllText(file) == text) File.Delete(file); }
}
