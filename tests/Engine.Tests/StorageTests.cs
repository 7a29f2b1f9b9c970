using System.Diagnostics;
using Engine;
using Engine.Storage;

namespace Tests;

/// <summary>Whatever happens to the disk or to the program, a player keeps what he has.</summary>
public sealed class StorageTests : GameTest, IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("zantorix-test-").FullName;

    void IDisposable.Dispose()
    {
        Directory.Delete(folder, true);
        base.Dispose();
    }

    Store Open(string? password = null)
    {
        var world = new World();
        world.Log.Sink = (_, text) => said.Add(text);
        world.Storage.Use(folder, password);
        return world.Storage.Open("records");
    }

    readonly List<string> said = [];

    string FileOf(string name) => Path.Combine(folder, "records", name + ".dat");

    [Fact]
    public void Ending_the_program_during_a_save_loses_at_most_that_save()
    {
        string program = Path.Combine(AppContext.BaseDirectory, "SaveLoop.dll");
        var random = new Random(1);
        for (int i = 0; i < 12; i++)
        {
            using var saving = Process.Start(new ProcessStartInfo("dotnet", [program, folder]) { RedirectStandardOutput = true })!;
            int done = int.Parse(saving.StandardOutput.ReadLine()!);
            Thread.Sleep(random.Next(1, 60));
            saving.Kill();
            while (saving.StandardOutput.ReadLine() is { Length: > 0 } line) if (int.TryParse(line, out int n)) done = Math.Max(done, n);
            Assert.True(Open().TryLoad<int[]>("counter", out var read));
            Assert.All(read!, n => Assert.Equal(read![0], n));
            Assert.InRange(read![0], done, done + 1);
        }
    }

    [Theory]
    [InlineData(0)]                                                // an empty file
    [InlineData(10)]                                               // cut off
    [InlineData(-1)]                                               // one byte changed
    public void A_damaged_file_is_set_aside_and_the_one_before_is_read(int length)
    {
        Open().Save("record", "old");
        Open().Save("record", "new");
        byte[] content = File.ReadAllBytes(FileOf("record"));
        if (length >= 0) content = content[..length]; else content[^1] ^= 1;
        File.WriteAllBytes(FileOf("record"), content);
        Assert.True(Open().TryLoad<string>("record", out var read));
        Assert.Equal("old", read);
        string aside = Assert.Single(Directory.GetFiles(Path.Combine(folder, "records"), "*.damaged-*"));
        Assert.Equal(content, File.ReadAllBytes(aside));
        Assert.Contains(said, s => s.Contains("record.dat is damaged"));
    }

    [Fact]
    public void What_a_newer_version_has_written_stays_as_it_is()
    {
        Open().Save("record", 1);
        byte[] content = File.ReadAllBytes(FileOf("record"));
        content[2]++;
        File.WriteAllBytes(FileOf("record"), content);
        var store = Open();
        Assert.False(store.TryLoad<int>("record", out _));
        store.Save("record", 2);
        store.Delete("record");
        Assert.Equal(content, File.ReadAllBytes(FileOf("record")));
    }

    [Fact]
    public void A_record_opens_with_its_password_and_under_its_own_name_alone()
    {
        Open("secret").Save("cash", 500);
        Assert.DoesNotContain("500", File.ReadAllText(FileOf("cash")));
        File.Copy(FileOf("cash"), FileOf("gold"));
        Assert.False(Open("secret").TryLoad<int>("gold", out _));
        Assert.True(Open("secret").TryLoad<int>("cash", out int cash));
        Assert.Equal(500, cash);
        Assert.False(Open("other").TryLoad<int>("cash", out _));
    }

    [Fact]
    public void Preferences_are_there_after_a_restart_and_a_key_may_be_any_text()
    {
        var first = new Preferences(folder, World.Log);
        first.Set("map", 3);
        first.Set("modeName", "TeamdeathMatch");
        first.Delete("map");
        var second = new Preferences(folder, World.Log);
        Assert.Equal(7, second.Int("map", 7));
        Assert.Equal("TeamdeathMatch", second.Text("modeName"));
        Open().Save("../../out/of here?", true);
        Assert.True(Open().TryLoad<bool>("../../out/of here?", out _));
        Assert.Empty(Directory.GetDirectories(folder, "out", SearchOption.AllDirectories));
    }
}
