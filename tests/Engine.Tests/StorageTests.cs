/*
 * Checks that saved records survive full disks, crashes, damaged files, version changes and a
 * second copy of the game. Play is one run of the game: a new World opens the store in the folder
 * of the test, lets the test use it and closes it. Read is such a run that loads one key. Between
 * runs the tests damage, lock or replace files. Play adds the reports of each run to one list, so
 * a check of that list covers the runs so far.
 */
using System.Diagnostics;
using System.Text;
using Engine;
using Engine.Storage;

namespace Tests;

/// <summary>Saved records survive crashes, damaged files and full disks.</summary>
public sealed class StorageTests : GameTest, IDisposable
{
    /// <summary>
    /// xUnit creates an instance for each test case, so no case sees the files of another.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory("zantorix-test-").FullName;
    readonly List<string> said = [];

    /// <summary>
    /// The class lists IDisposable again, so a call through the interface comes here instead of to
    /// the base class, which then has to be called explicitly.
    /// </summary>
    void IDisposable.Dispose()
    {
        Directory.Delete(folder, true);
        base.Dispose();
    }

    /// <summary>Starts the game, uses its records, and exits.</summary>
    void Play(Action<Store> what, string? password = null, byte version = 1)
    {
        var world = new World();
        world.Storage.SetFolder(folder, password);
        what(world.Storage.Open("records", version));
        // Closing comes before the reports are collected, so that problems during the last write
        // are among them.
        world.Storage.Close();
        said.AddRange(world.Storage.Reports.Select(static report => $"{report}"));
    }

    T? Read<T>(string key, string? password = null, byte version = 1)
    {
        // Stays at the default if the record is missing or unreadable, which is why tests expect 0
        // or null then.
        T? value = default;
        Play(s => s.TryLoad(key, out value), password, version);
        return value;
    }

    /// <summary>
    /// Single throws unless there is exactly one such file.
    /// </summary>
    string RecordFile => Directory.GetFiles(folder, "records-*.dat").Single();

    [Fact]
    public void The_first_start_works_without_saving_if_the_disk_is_full()
    {
        string obstacle = Path.Combine(folder, "key.next");
        // A directory with the name of the file to be written makes the write fail, as a full disk
        // would.
        Directory.CreateDirectory(obstacle);                      // no key can be saved
        Play(static s => s.Save("cash", 5));
        Assert.Contains("Your progress will not be saved", Assert.Single(said));
        Directory.Delete(obstacle);
        Play(static s => s.Save("cash", 6));
        Assert.Equal(6, Read<int>("cash"));
    }

    [Fact]
    public void Players_read_once_that_the_disk_is_full()
    {
        Assert.Empty(SaveTwoStores());
        // Blocks the next write of both stores, yet only one report may follow.
        foreach (string file in Directory.GetFiles(folder, "*.dat")) Directory.CreateDirectory(file + ".next");
        Assert.Single(SaveTwoStores());

        IReadOnlyList<FormattableString> SaveTwoStores()
        {
            var world = new World();
            world.Storage.SetFolder(folder);
            world.Storage.Open("records").Save("cash", 5);
            world.Storage.Open("choices").Save("map", 1);
            world.Storage.Close();
            return world.Storage.Reports;
        }
    }

    [Fact]
    public void Frames_without_changes_do_not_allocate()
    {
        World.Storage.Open("records");
        // One frame runs first, so that work done once after opening isn't counted.
        World.Step(World.PhysicsStep);
        Assert.Equal(0, Allocations.Of(() => { for (int i = 0; i < 50; i++) World.Step(World.PhysicsStep); }));
    }

    [Fact]
    public void A_crash_loses_at_most_the_save_in_progress()
    {
        string program = Path.Combine(AppContext.BaseDirectory, "SaveLoop.dll");
        var random = new Random(1);
        for (int i = 0; i < 10; i++)
        {
            using var game = Process.Start(new ProcessStartInfo("dotnet", [program, folder]) { RedirectStandardOutput = true })!;
            // Waits for the first number, so the game isn't killed before it has reported a save.
            int kept = int.Parse(game.StandardOutput.ReadLine()!);
            Thread.Sleep(random.Next(1, 80));
            game.Kill();
            while (game.StandardOutput.ReadLine() is { } line) if (int.TryParse(line, out int n)) kept = n;
            game.WaitForExit();
            int count = Read<int>("count");
            // The game can be killed between a save and the line that reports it, so the count may
            // be higher than the last number printed, but not lower.
            Assert.True(count >= kept, $"{kept} was on the disk, {count} is left");
            // The array has to come from the same save as the count; a different value would mean
            // that half a save was kept.
            Assert.All(Read<int[]>("twin")!, n => Assert.Equal(count, n));
        }
        Assert.Empty(said);
    }

    [Theory]                                                       // files on the disk after each step of a save
    [InlineData("old", "older", "ne", "old")]
    [InlineData("old", "older", "new", "old")]
    [InlineData("old", null, "new", "old")]
    [InlineData(null, "old", "new", "new")]
    [InlineData("new", "old", null, "new")]
    public void An_interrupted_save_does_not_affect_the_next(string? file, string? previous, string? next, string expected)
    {
        // The file wins while it exists, even over a complete .next. Only when it is missing, with
        // the old content already in .previous, is .next read.
        string path = Path.Combine(folder, "file");
        foreach (var (name, text) in new[] { (path, file), (path + ".previous", previous), (path + ".next", next) })
            if (text is not null) File.WriteAllText(name, text);
        string Read() => SafeFile.TryRead(path, Encoding.UTF8.GetString, report => said.Add($"{report}"), out string? read) ? read! : "";
        Assert.Equal(expected, Read());
        SafeFile.Write(path, "next"u8);
        Assert.Equal("next", Read());
    }

    [Theory]
    [InlineData(0)]                                                // an empty file
    [InlineData(10)]                                               // truncated
    [InlineData(-1)]                                               // one byte changed
    public void A_damaged_file_is_set_aside_and_its_backup_read(int length)
    {
        Play(s => s.Save("cash", 100));
        // The second save turns the first into the backup, so 100 is what has to come back.
        Play(s => s.Save("cash", 200));
        byte[] content = File.ReadAllBytes(RecordFile);
        // A length is the number of bytes kept; -1 flips the lowest bit of the last byte instead.
        if (length >= 0) content = content[..length]; else content[^1] ^= 1;
        File.WriteAllBytes(RecordFile, content);
        Assert.Equal(100, Read<int>("cash"));
        string aside = Assert.Single(Directory.GetFiles(folder, "*.damaged-*"));
        Assert.Equal(content, File.ReadAllBytes(aside));
        Assert.Contains("is damaged", Assert.Single(said));
    }

    /// <summary>Records can't be read without their key, so it has a copy. Unreadable files are kept.</summary>
    [Theory]
    [InlineData("key", "", true)]                                  // deleted
    [InlineData("key", "cut", true)]
    [InlineData("key", "longer", true)]
    [InlineData("key", "changed", true)]
    [InlineData("key.copy", "changed", true)]
    [InlineData("key key.copy", "", false)]
    [InlineData("key key.copy", "cut", false)]
    [InlineData("key key.copy", "changed", false)]
    public void A_damaged_key_is_restored_from_its_copy(string files, string damage, bool survives)
    {
        Play(s => s.Save("cash", 100));
        byte[] key = File.ReadAllBytes(Path.Combine(folder, "key")), record = File.ReadAllBytes(RecordFile);
        foreach (string file in files.Split(' '))
        {
            string path = Path.Combine(folder, file);
            if (damage == "") File.Delete(path);
            else File.WriteAllBytes(path,
                damage switch { "cut" => key[..20], "longer" => [.. key, 10], _ => [.. key[..^1], (byte)~key[^1]] });
        }
        // The second start shows that the first one left the folder in a state that gives the same
        // result.
        for (int start = 0; start < 2; start++) Assert.Equal(survives ? 100 : 0, Read<int>("cash"));
        Assert.Equal(record, File.ReadAllBytes(RecordFile));
        // Only the restoring of a deleted key is silent. Other damage is reported, even if it is
        // to the copy alone.
        Assert.Equal(survives && damage == "", said.Count == 0);
        if (!survives) Assert.Contains(said, s => s.Contains("the key is damaged"));
        Assert.Equal(survives, File.ReadAllBytes(Path.Combine(folder, "key")).SequenceEqual(key));
    }

    /// <summary>Virus scanners and backups open new files for a moment.</summary>
    [Fact]
    public void Saves_wait_for_other_programs_that_use_the_file()
    {
        string path = Path.Combine(folder, "record");
        var scanner = new FileStream(path + ".next", FileMode.Create, FileAccess.ReadWrite, FileShare.None);
        // Releases the lock after 100 ms. Until then Write has to keep trying instead of failing.
        using var scan = new Timer(_ => scanner.Dispose(), null, 100, Timeout.Infinite);
        SafeFile.Write(path, "new"u8);
        Assert.Equal("new", File.ReadAllText(path));
    }

    [Fact]
    public void A_second_copy_creates_no_key_in_a_new_folder()
    {
        // The lock is held during the whole run, so the game has to give up waiting and must write
        // neither a key nor a record.
        using (new FileStream(Path.Combine(folder, "in-use"), FileMode.Create, FileAccess.Write, FileShare.None))
            Play(s => s.Save("cash", 5));
        Assert.Equal(["in-use"], Directory.GetFiles(folder).Select(Path.GetFileName));
        Assert.Contains("in use by another copy of the game", Assert.Single(said));
    }

    [Fact]
    public void A_restarted_game_waits_until_the_previous_one_has_closed()
    {
        var previous = new FileStream(Path.Combine(folder, "in-use"), FileMode.Create, FileAccess.Write, FileShare.None);
        // This lock ends after 200 ms, so the game has to wait for it, save as usual and report
        // nothing.
        using var closing = new Timer(_ => previous.Dispose(), null, dueTime: 200, Timeout.Infinite);
        Play(s => s.Save("cash", 5));
        Assert.Equal(5, Read<int>("cash"));
        Assert.Empty(said);
    }

    /// <summary>The version number is stored unencrypted in front of the authenticated part.</summary>
    [Fact]
    public void A_damaged_version_number_is_not_taken_for_a_newer_version()
    {
        Play(s => s.Save("cash", 100));
        Play(s => s.Save("cash", 200));
        byte[] content = File.ReadAllBytes(RecordFile);
        // Byte 2 is the version number. To a run with version 1, a 3 looks like a newer record,
        // which would be left alone; here the backup has to be read instead.
        content[2] = 3;
        File.WriteAllBytes(RecordFile, content);
        Assert.Equal(100, Read<int>("cash"));
        Assert.Contains("is damaged", Assert.Single(said));
    }

    /// <summary>The authentication tag of the first versions didn't cover the version number.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(3)]                                                // version number damaged, content intact
    public void Records_of_the_first_version_can_be_read(byte version)
    {
        byte[] key = [.. Enumerable.Range(0, 32).Select(i => (byte)i)];
        File.WriteAllBytes(Path.Combine(folder, "key"), key);
        byte[] record = Convert.FromBase64String("WlMBAAECAwQFBgcICQoLUR8t6SSUsU3Rz/vKMiRN9DwgtXq2jeAhvHGn9g==");
        // Only this byte differs between the cases, and both have to give 100 without a report.
        record[2] = version;
        File.WriteAllBytes(Path.Combine(folder, "records-630dcd29.dat"), record);
        Assert.Equal(100, Read<int>("cash"));
        Assert.Empty(said);
    }

    [Fact]
    public void Records_of_newer_versions_are_left_unchanged()
    {
        Play(s => s.Save("cash", 100), version: 2);
        byte[] content = File.ReadAllBytes(RecordFile);
        Play(s =>
        {
            Assert.False(s.Exists("cash"));
            // This save lasts for the current run only: Exists finds it, but the file stays as it
            // was.
            s.Save("cash", 5);
            Assert.True(s.Exists("cash"));
        });
        Assert.Equal(content, File.ReadAllBytes(RecordFile));
        Assert.Contains("newer version", Assert.Single(said));
        // For version 3 the record of version 2 is an older one, so it is read.
        Assert.Equal(100, Read<int>("cash", version: 3));
    }

    [Fact]
    public void A_wrong_password_reads_nothing_and_damages_nothing()
    {
        Play(s => s.Save("cash", 12345), "secret");
        Assert.DoesNotContain("12345", File.ReadAllText(RecordFile));
        Assert.Equal(0, Read<int>("cash", "other"));
        Assert.Contains("the password is wrong", Assert.Single(said));
        Play(s => s.Save("cash", 5));
        // Neither the run with the wrong password nor the one without a password may have
        // overwritten the record.
        Assert.Equal(12345, Read<int>("cash", "secret"));
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(Path.Combine(folder, "key")));
    }

    [Fact]
    public void A_second_running_copy_is_read_only()
    {
        Play(first =>
        {
            first.Save("cash", 100);
            // Runs while the store of the first copy is still open, so its save must not reach the
            // disk.
            Play(second => second.Save("cash", 5));
        });
        Assert.Contains("in use by another copy of the game", Assert.Single(said));
        Assert.Equal(100, Read<int>("cash"));
    }

    [Fact]
    public void A_record_of_another_type_is_ignored()
    {
        Play(s =>
        {
            s.Save("text", "five");
            s.Save("place", new System.Numerics.Vector3(1, 2, 3));
        });
        // Asking for a number where a text is stored counts as finding nothing.
        Assert.Equal(0, Read<int>("text"));
        Assert.Equal(new(1, 2, 3), Read<System.Numerics.Vector3>("place"));
        // The deletion has to reach the disk, because the check is made in a later run.
        Play(s => s.Delete("text"));
        Assert.Null(Read<string>("text"));
    }
}
