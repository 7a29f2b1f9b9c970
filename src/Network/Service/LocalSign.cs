namespace Network.Service;

/// <summary>
/// The file by which games find the server that runs for this computer only. It stands where just this user can write, so its
/// key can be trusted.
/// </summary>
public sealed class LocalSign : IDisposable
{
    readonly string file, text;

    LocalSign(string file, string text) => (this.file, this.text) = (file, text);

    /// <summary>Where such a server keeps everything.</summary>
    public static string Folder => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
            "Zantorix", "server");

    /// <summary>Games of another version look for a server of their own.</summary>
    static string FileIn(string folder) => Path.Combine(folder, $"address-{Limits.Version}");

    /// <summary>One such server is enough: null when there is one.</summary>
    public static IDisposable? Lock(string folder)
    {
        Directory.CreateDirectory(folder);
        try { return new FileStream(FileIn(folder) + ".lock", FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
        catch (IOException) { return null; }
    }

    public static LocalSign Put(string folder, ServerAddress address)
    {
        var sign = new LocalSign(FileIn(folder), address.ToString());
        File.WriteAllText(sign.file + ".next", sign.text);
        File.Move(sign.file + ".next", sign.file, overwrite: true);
        return sign;
    }

    /// <summary>Null when there is none; whether it still answers is another question.</summary>
    public static ServerAddress? Find(string folder)
    {
        try { return ServerAddress.Read(File.ReadAllText(FileIn(folder))); }
        catch (Exception none) when (none is IOException or UnauthorizedAccessException) { return null; }
    }

    public void Dispose() { if (File.Exists(file) && File.ReadAllText(file) == text) File.Delete(file); }
}
