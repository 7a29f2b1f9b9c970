/*
 * Checks that a session refuses to start on a data folder that is in use, and says so in the
 * language saved there. The test itself stands in for the first game: it saves German, then holds
 * the file in-use open.
 */
using Engine;
using Zantorix;

namespace Tests;

public sealed class SecondWindowTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("zantorix-twice-").FullName;

    public void Dispose() => Directory.Delete(folder, true);

    [Fact]
    public void Starting_the_game_twice_opens_no_second_window_that_saves_nothing()
    {
        var storage = new World().Storage;
        storage.SetFolder(folder);
        storage.Preferences.Set("language", "de");
        storage.Close();
        // FileShare.None makes other attempts to open the file fail while this handle is open. It
        // closes at the end of the test, before Dispose deletes the folder.
        using var running = new FileStream(Path.Combine(folder, "in-use"), FileMode.Create, FileAccess.Write, FileShare.None);
        var second = new Session(Options.Read(["--data", folder]));
        Assert.Contains("läuft bereits", Assert.Throws<IOException>(second.Prepare).Message);
        second.Close();
    }
}
