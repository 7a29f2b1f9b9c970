/*
 * Checks what a server does with a database from an older or newer version, a backup or a damaged
 * file. FillDatabase puts the old content into the base class's database, while tests that copy or
 * destroy a file use StartOther and its OtherFile. These stop the server and clear the SQLite
 * connection pools before they touch the file, because pooled connections keep it open.
 */
using Network.Service;
using Server;
using Server.Data;
using Server.Players;

namespace Tests;

/// <summary>Databases of older and newer versions, and damaged ones.</summary>
public sealed class DatabaseTests : ServerTest
{
    /// <summary>
    /// The script's player gets this key's ID and the test signs in with the same key, so both must
    /// use one instance.
    /// </summary>
    readonly System.Security.Cryptography.ECDsa ann = NewKey();

    protected override async Task FillDatabase(string database)
    {
        using var text = new StreamReader(GetType().Assembly.GetManifestResourceStream("release-1.sql")!);
        await using var data = new Database(database);
        await data.Write((await text.ReadToEndAsync()).Replace("key:OF-ANN", Accounts.KeyIdOf(ann.ExportSubjectPublicKeyInfo())));
    }

    [Fact]
    public async Task A_database_of_the_first_release_keeps_everything()
    {
        var player = await SignIn(key: ann);
        Assert.Equal(538815, player.Number);
        // The old progress must arrive as exactly one entry. Its lines are sorted because their
        // order doesn't matter.
        Assert.Equal(["country=4", "gold=900", "kill=321", "name=Ann", "uGn7=1"],
            Assert.Single((await player.Save()).Entries, static e => e.Key.StartsWith("old:")).Value.Text!.Split('\n').Order());
        var news = await player.WaitForNews(_ => true);
        Assert.Equal(("Ben", "Cleo"), (Assert.Single(news.Friends).Name, Assert.Single(news.Messages).SenderName));
        Assert.Equal(321, (await player.Client.Request<RankTable>("GET", "/ranks/world")).Score);
    }

    [Fact]
    public async Task A_database_of_a_newer_release_is_not_changed()
    {
        await using var data = new Database(GameServer.DatabaseOf(Options));
        // This script name is unknown to the current version, which is how Prepare recognises a
        // newer database.
        await data.Write("INSERT INTO schemaversions (scriptname, applied) VALUES ('9999-later.sql', CURRENT_TIMESTAMP)");
        var problem = await Assert.ThrowsAsync<InvalidDataException>(data.Prepare);
        Assert.Contains("newer version", problem.Message);
    }

    /// <summary>Starts a server for this test only, with its own SQLite file.</summary>
    async Task<GameServer> StartOther(bool isLocal = true) =>
        await GameServer.Start(new() { Port = 0, Data = Path.Combine(Folder, "other"), IsLocal = isLocal });

    string OtherFile => Path.Combine(Folder, "other", "players.db");

    [Fact]
    public async Task A_backup_of_a_running_server_is_complete_and_its_file_is_locked()
    {
        await using (var server = await StartOther())
        {
            await Connect(server.Address).SignIn(ann, begins: true);
            DatabaseFile.BackUp(OtherFile, OtherFile + ".copy");
            // The copy exists by now, and a backup must not overwrite it.
            Assert.Throws<IOException>(() => DatabaseFile.BackUp(OtherFile, OtherFile + ".copy"));
            Assert.Contains("already running", (await Assert.ThrowsAsync<IOException>(() => StartOther())).Message);
        }
        Microsoft.Data.Sqlite.SqliteConnection.ClearAllPools();
        // The -wal and -shm files belong to the old database and must not be applied to the
        // restored one. File.Delete ignores those that don't exist.
        foreach (string part in (string[])["", "-wal", "-shm"]) File.Delete(OtherFile + part);
        File.Move(OtherFile + ".copy", OtherFile);
        await using var restored = await StartOther();
        // With begins: false the player must already exist, so this works only if the backup
        // contains the sign-in above.
        await Connect(restored.Address).SignIn(ann, begins: false);
    }

    [Fact]
    public async Task Only_the_servers_user_can_read_the_database()
    {
        if (OperatingSystem.IsWindows()) return;
        Directory.CreateDirectory(Path.GetDirectoryName(OtherFile)!); // an existing folder can be open to others
        await using var server = await StartOther();
        // The -wal file holds recent changes, so it needs the same protection as the main file.
        foreach (string part in (string[])["", "-wal"])
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(OtherFile + part));
    }

    /// <summary>
    /// Offset 0 destroys the SQLite header. Offset 4096 leaves it intact, so the damage lies
    /// further inside the file.
    /// </summary>
    [Theory, InlineData(0), InlineData(4096)]
    public async Task A_damaged_file_is_replaced_on_a_local_server_and_reported_on_others(int offset)
    {
        await (await StartOther()).DisposeAsync();
        Microsoft.Data.Sqlite.SqliteConnection.ClearAllPools();
        using (var file = File.OpenWrite(OtherFile))
        {
            file.Position = offset;
            file.Write(Enumerable.Repeat((byte)0xAB, 3000).ToArray());
        }
        // This start comes first because it must leave the file in place. The local server then
        // moves it aside and begins an empty database.
        Assert.Contains(OtherFile, (await Assert.ThrowsAsync<InvalidDataException>(() => StartOther(isLocal: false))).Message);
        await using (var server = await StartOther()) await Connect(server.Address).SignIn(ann, begins: true);
        string old = Assert.Single(Directory.GetFiles(Path.GetDirectoryName(OtherFile)!, "players.db.damaged-*"));
        // The replacement itself is intact, but the damaged file beside it still stops a server
        // that isn't local.
        Assert.Contains(old, (await Assert.ThrowsAsync<InvalidDataException>(() => StartOther(isLocal: false))).Message);
    }
}
