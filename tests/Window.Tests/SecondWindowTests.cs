using Zantorix;

namespace Tests;

public sealed class SecondWindowTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("zantorix-twice-").FullName;

    public void Dispose() => Directory.Delete(folder, true);

    [Fact]
    public void Starting_the_game_twice_opens_no_second_window_that_saves_nothing()
    {
        using var running = new FileStream(Path.Combine(folder, "in-use"), FileMode.Create, FileAccess.Write, FileShare.None);
        var second = new Session(Options.Read(["--data", folder]));
        Assert.Contains("already running", Assert.Throws<IOException>(second.Prepare).Message);
        second.Close();
    }
}
