using System.Globalization;
using Microsoft.Data.Sqlite;

namespace Server.Data;

/// <summary>Locks the SQLite file for one server and checks it for damage at each start.</summary>
static class DatabaseFile
{
    const string Damaged = ".damaged-";

    /// <summary>Keeps other servers from using the file until it is disposed.</summary>
    /// <param name="replaceDamaged">Renames a damaged file and starts with an empty one, instead of throwing. The games on this computer
    /// need a server, but its owner must know that the players are gone.</param>
    public static IDisposable Claim(string path, bool replaceDamaged)
    {
        var claim = Lock(path);
        // If this user may not open the file, the message contains its path. SQLite's doesn't.
        if (File.Exists(path)) File.OpenHandle(path, access: FileAccess.ReadWrite, share: FileShare.ReadWrite).Dispose();
        if (!replaceDamaged && ProblemWith(path) is { } problem)
        {
            claim.Dispose();
            throw new InvalidDataException($"{problem} See \"Back up and restore\" in docs/server.md.");
        }
        if (replaceDamaged && DamageOf(path) is not null)
        {
            string date = DateTime.Now.ToString("yyyy-MM-dd-HHmmss", CultureInfo.InvariantCulture);
            foreach (string part in (string[])["", "-wal", "-shm"])
                if (File.Exists(path + part)) File.Move(path + part, $"{path}{Damaged}{date}{part}", overwrite: true);
        }
        if (!File.Exists(path)) CreatePrivate(path);
        return claim;
    }

    static string? ProblemWith(string path) => DamageOf(path) is { } damage ? $"{path} is damaged: {damage}."
        : Directory.GetFiles(Path.GetDirectoryName(path)!, Path.GetFileName(path) + Damaged + "*").Order().LastOrDefault() is { } replaced
            ? $"{path} was damaged, and a game on this computer has started an empty one. Restore a backup, or go on without the old "
                + $"players. Then move {replaced} to another folder." : null;

    /// <summary>Creates an empty database that only this user can read, since it will contain the keys of access tokens.</summary>
    static void CreatePrivate(string path)
    {
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        new FileStream(path, options).Dispose();
    }

    static FileStream Lock(string path)
    {
        try { return new(path + ".lock", FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
        catch (IOException used) when (File.Exists(path + ".lock"))
        {
            throw new IOException(
                $"The server is already running and using {path}. To run several, use a PostgreSQL database (--database).", used);
        }
    }

    static string? DamageOf(string path)
    {
        const int Corrupt = 11, NotADatabase = 26;
        if (!File.Exists(path)) return null;
        try
        {
            using var connection = Open(path);
            using var check = connection.CreateCommand();
            check.CommandText = "PRAGMA quick_check(1)";
            return check.ExecuteScalar() is string and not "ok" and var problem ? problem : null;
        }
        catch (SqliteException damaged) when (damaged.SqliteErrorCode is Corrupt or NotADatabase) { return damaged.Message; }
    }

    /// <summary>Throws if there is no database. Opening one would create it, and the server's owner wouldn't notice the mistake.</summary>
    public static void Require(string path)
    {
        if (!File.Exists(path)) throw new FileNotFoundException($"There is no database at {path}. Is --data right?");
    }

    /// <summary>Copies the database consistently, even while a server is using it.</summary>
    public static void BackUp(string path, string copy)
    {
        Require(path);
        CreatePrivate(copy);
        try
        {
            using var from = Open(path);
            using var to = Open(copy);
            from.BackupDatabase(to);
        }
        catch
        {
            File.Delete(copy);
            throw;
        }
    }

    static SqliteConnection Open(string path)
    {
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        connection.Open();
        return connection;
    }
}
