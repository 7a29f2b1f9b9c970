/*
 * Checks that stored data of the first release survives loading and synchronizing with two
 * servers. The databases are filled from SQL scripts before their servers start, and the player's
 * files are copied to a folder of the test. The test then loads the progress offline, signs in to
 * the first server, moves to the second and leaves it again. After each step it compares the
 * totals, which must neither shrink nor count twice.
 */
using Engine;
using Game.Core;
using Game.Services;
using Game.Services.Server;
using Server;
using Server.Data;

namespace Tests;

/// <summary>
/// Data of a player and two servers, written by the first release. Ann has an account on both servers. Her second device has sent the first
/// server 1000 gold, 10 kills and a gun. This one still has to send 7 gold, 2 kills and an unpaid level.
/// </summary>
public sealed class ReleaseTests : ServerTest
{
    static string Files => Path.Combine(AppContext.BaseDirectory, "Release1");

    static async Task FillFrom(string file, string database)
    {
        // The connection is closed on return, before a server opens the same database.
        await using var data = new Database(database);
        await data.Write(await File.ReadAllTextAsync(Path.Combine(Files, file)));
    }

    protected override Task FillDatabase(string database) => FillFrom("first.sql", database);

    [Fact]
    public async Task A_player_of_the_first_release_keeps_everything()
    {
        string player = Path.Combine(Folder, "player"), other = Path.Combine(Folder, "other");
        Directory.CreateDirectory(player);
        Directory.CreateDirectory(other);
        File.Copy(Path.Combine(Files, "key"), Path.Combine(player, "key"));
        foreach (string store in (string[])["choices", "preferences"])
            File.Copy(Path.Combine(Files, $"{store}.dat"), Path.Combine(player, $"{store}-2de94856.dat"));
        await FillFrom("second.sql", Path.Combine(other, "players.db"));
        await using var second = await GameServer.Start(new() { Port = 0, Data = other, IsLocal = true });

        var world = new World();
        using var visit = world.Enter();
        // The folder has to be set before DataManager is attached, as that loads the progress from
        // it.
        world.Storage.SetFolder(player);
        var data = world.Add("data").Attach(new DataManager());
        var record = data.GameData;
        // The unpaid level is paid out on loading, so its reward is part of the expected amounts
        // even before a server is reached.
        var level = Game.Core.Tables.LevelTable.Instance.GetLevelRewards(11);
        Assert.Equal(("Ann", 957 + level.Gold, 5000 + level.Cash, 8 + level.Diamond, 502, 12, 345),
            (record.PlayerName, record.Gold, record.Cash, record.Diamond, record.Kills, record.Level, record.Experience));
        Assert.Equal((2, 5, 3f, 2040, 2, 4), (record.MedKit, data.GameData.Outfits.Equipped!.ItemId,
            data.Device.GameSettings.MusicVolume.Current, record.UpgradeEnds[7].Year, record.Pending2XClaims.Count, record.AmmoCount[29]));
        Assert.Empty(world.Storage.Reports);

        ServiceConnection.Begin(world, null, () => Task.FromResult(Server.Address));
        var account = OnlineServices.Account;
        // Steps the world on the test's own thread until the condition holds. Nothing else here
        // steps it, so waiting in another way would make no progress.
        void Until(Func<bool> condition)
        {
            for (var end = DateTime.UtcNow + Timeout; !condition(); Thread.Sleep(2))
            {
                world.Step(World.PhysicsStep);
                Assert.True(DateTime.UtcNow < end, "Timeout");
            }
        }
        // The device has 502 kills, and the 10 of the second device arrive from the server: 512.
        // Gold grows likewise from 957 to 1957, plus the reward.
        Until(() => account.SignInState == OnlineState.SignedIn && record.Kills == 512);
        void HasAll() => Assert.Equal((942749L, 1957 + level.Gold, 8 + level.Diamond, 512, 12, true, 2, 13),
            (account.KnownAccounts[0].Number, record.Gold, record.Diamond,
            record.Kills, record.Level, record.OwnedGuns.Contains(8), record.MedKit, Assert.Single(record.RentedGuns.Values)));
        HasAll();

        // The second server has the same progress, which must count once.
        world.Post(() =>
        {
            OnlineServices.Rooms.Region = new("", second.Address.ToString());
            _ = account.SignIn();                                 // the server has a new address
        });
        // The number must differ from that of the first account, or the wait could end while the
        // game is still signed in there.
        Until(() => account.State == OnlineState.SignedIn && account.Number != 942749);
        // Both accounts have to belong to the active player, instead of the second one creating
        // another player.
        Assert.True(data.Players.Active.Accounts.Count == 2 && data.Players.Others.Count == 0);
        Assert.Equal((1957 + level.Gold, 512, 8 + level.Diamond), (record.Gold, record.Kills, record.Diamond));
        world.Post(() => OnlineServices.Rooms.Region = new("", ""));
        Until(() => account.SignInState == OnlineState.SignedIn && account.State == OnlineState.NoServer);
        HasAll();
        world.Storage.Close();
    }
}
