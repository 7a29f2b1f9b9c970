/*
 * Plays whole games against a live server and checks what players, devices and servers agree on
 * afterwards. An OnlineGame advances only when its world is stepped, which Run, Change and Until
 * do, so a test must pass Until every game whose reaction it waits for. The usual path is to
 * change the record, sign in, and wait until another game or the server's database shows the
 * result. Several tests play a restored or hostile server by writing to that database. Others
 * start a game again on the same folder, and close its storage first.
 */
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography.X509Certificates;
using Game.Core;
using Game.Services;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Network;
using Network.Service;
using Server.Data;

namespace Tests;

/// <summary>The game's online features, with several games that share a server.</summary>
public sealed class OnlineGameTests : ServerTest
{
    [Fact]
    public void Friends_find_each_other_by_name()
    {
        OnlineGame ann = new(Server.Address, "Ann"), ben = new(Server.Address, "Bjørn");
        // An outfit that was chosen on purpose shows that friends receive the real one and not a
        // default.
        ben.Record.Outfits.Equip(3);
        Assert.Equal((Terms.Done, Terms.Done), (ann.Run(ann.Account.SignIn), ben.Run(ben.Account.SignIn)));
        Assert.Equal(Terms.NobodyOfThatName, ann.Run(() => ann.Friends.SendRequest("Bert")).Problem);
        // Each spelling leads to the same account, which is rewarded once.
        foreach (string name in (string[])["Bjørn", "BJØRN", $"{ben.Account.Number}", $"{ben.Account.Number}".Insert(2, " ")])
            Assert.Equal(new FriendRequest(Terms.Done, ben.Account.Number), ann.Run(() => ann.Friends.SendRequest(name)));
        // The four requests above must appear as a single letter in Ben's inbox.
        OnlineGame.Until(() => ben.Friends.Inbox.Count == 1, ann, ben);
        Assert.Equal((InboxMessageType.FriendRequest, "Ann"), (ben.Friends.Inbox[0].Type, ben.Friends.Inbox[0].FromName));
        Assert.Equal(Terms.Done, ben.Run(() => ben.Friends.Answer(ben.Friends.Inbox[0], true)));
        // Accepting makes the friendship mutual, so both lists are checked. The patterns match
        // only lists with exactly one friend.
        OnlineGame.Until(() => ann.Friends.All is [{ Name: "Bjørn", IsOnline: true }] && ben.Friends.All is [{ Name: "Ann" }], ann, ben);
        Assert.Equal(ben.Record.EquippedOutfit, ann.Friends.All[0].Outfit);
        Assert.Equal(ann.Record.EquippedOutfit, ben.Friends.All[0].Outfit); // who never chose a fighter

        var changedAt = DateTime.UtcNow;
        ben.Change(() => ben.Record.PlayerName = "Ben");
        OnlineGame.Until(() => ann.Friends.All is [{ Name: "Ben" }], ann, ben);
        // Until alone would also accept the regular update if its timeout is long enough, so the
        // time is checked separately.
        Assert.True(DateTime.UtcNow < changedAt.AddSeconds(10), "The friend only got the regular update, after 15 seconds.");

        Assert.Equal(Terms.Done, ben.Run(ben.Account.SignOut));
        // Signing out leaves Ben in Ann's list and only marks him as offline.
        OnlineGame.Until(() => ann.Friends.All is [{ IsOnline: false }], ann, ben);

        var cem = new OnlineGame(Server.Address, "1907");         // a name that looks like a player ID
        Assert.Equal(Terms.Done, cem.Run(cem.Account.SignIn));
        // Digits can be a player's number or a name. This text must still find Cem by his name.
        Assert.Equal(cem.Account.Number, ann.Run(() => ann.Friends.SendRequest("1907")).Player);
    }

    [Fact]
    public void A_new_name_is_sent_at_once_so_that_the_next_room_shows_it()
    {
        var ann = new OnlineGame(Server.Address, "Ann");
        Assert.Equal(Terms.Done, ann.Run(ann.Account.SignIn));
        ann.Change(() => ann.Record.PlayerName = "Anna");
        // Until would step the world by whole physics steps, so this test has a loop of its own.
        for (var end = DateTime.UtcNow + Timeout; !ann.Account.IsSavedOnline; Thread.Sleep(2))
        {
            // With a pause of 2 ms there are at most 500 frames a second, which move the game's
            // clock by 500 * 0.00001 = 0.005 seconds. A save that waited for a timer on this clock
            // would miss the timeout.
            ann.World.Step(1e-5f);                                // the game's clock hardly moves
            Assert.True(DateTime.UtcNow < end, "Timeout");
        }
    }

    [Fact]
    public async Task Players_who_enter_the_address_of_a_server_of_another_version_read_so_and_keep_theirs()
    {
        using var certificate = X509CertificateLoader.LoadPkcs12FromFile(Path.Combine(Folder, "own-certificate.pfx"), null);
        var builder = WebApplication.CreateSlimBuilder();
        builder.WebHost.ConfigureKestrel(server => server.Listen(IPAddress.Loopback, 0, endpoint => endpoint.UseHttps(certificate)));
        await using var other = builder.Build();
        other.MapGet("/hello", static () => new Hello(Limits.Version + 1, "", "", ""));
        other.MapGet("/values", static () => """{ "version_update": "2.0" }""");
        await other.StartAsync();
        var ann = new OnlineGame(Server.Address, "Ann");
        Assert.Equal(Terms.OtherVersion, ann.Run(() => ann.Rooms.Connect(new Uri(other.Urls.First()).Authority)));
        // A failed attempt must not replace the server that was selected before.
        Assert.Equal(Server.Address.ToString(), ann.Rooms.Region?.Address);

        string announced = "";
        var ben = new OnlineGame(ServerAddress.Read(new Uri(other.Urls.First()).Authority)!, "Ben"); // his server has been updated
        // Subscribes in a frame of Ben's game, so that the handler belongs to his world and not to
        // Ann's.
        ben.Change(() => GameValues.NewVersionFound += text => announced = text);
        Assert.Equal(Terms.OtherVersion, ben.Run(ben.Account.SignIn));
        // The version comes from the other server's values, so the game must read them although it
        // can't sign in there.
        Assert.Contains("2.0", announced);
    }

    [Fact]
    public async Task Friendships_are_mutual_even_when_a_list_is_full()
    {
        OnlineGame ann = new(Server.Address, "Ann"), ben = new(Server.Address, "Ben");
        Assert.Equal((Terms.Done, Terms.Done), (ann.Run(ann.Account.SignIn), ben.Run(ben.Account.SignIn)));
        await using var data = new Database(global::Server.GameServer.DatabaseOf(Options));
        // Runs once for each element of the list and so fills Ann's list up to the limit. Ann must
        // have signed in before, because the rows take her ID from the player table.
        await data.Write("INSERT INTO friend SELECT id, @friend FROM player WHERE name = 'Ann'",
            Enumerable.Range(0, Limits.MaxFriends).Select(static i => new { friend = $"friend {i}" }));
        // Ben's request is accepted although Ann's list is full. The limit shows when she answers.
        Assert.Equal(Terms.Done, ben.Run(() => ben.Friends.SendRequest("Ann")).Problem);
        OnlineGame.Until(() => ann.Friends.Inbox.Count == 1, ann, ben);
        Assert.Equal(Terms.FriendsFull, ann.Run(() => ann.Friends.Answer(ann.Friends.Inbox[0], true)));
        Assert.Single(ann.Friends.Inbox);                         // can be accepted later
        // The full list also stops requests that Ann sends herself.
        Assert.Equal(Terms.FriendsFull, ann.Run(() => ann.Friends.SendRequest("Ben")).Problem);
        // Ben must have no row either, or he would see a friend who doesn't see him.
        Assert.Equal(0, await data.ReadOne<long>("SELECT count(*) FROM friend f JOIN player p ON p.id = f.player WHERE p.name = 'Ben'"));
    }

    /// <summary>The second device was linked after the backup.</summary>
    [Fact]
    public async Task A_player_whose_account_is_missing_in_a_restored_backup_hears_of_it_before_they_get_a_new_one()
    {
        OnlineGame first = new(Server.Address, "Ann"), second = new(Server.Address);
        Assert.Equal(Terms.Done, first.Run(first.Account.SignIn));
        string code = first.Run(first.Account.CodeForAnotherComputer)!;
        await using var data = new Database(global::Server.GameServer.DatabaseOf(Options));
        // Copies the table before the second device is linked. Restoring the copy below removes
        // what the linking added, while the first device stays linked.
        await data.Write("CREATE TABLE backup AS SELECT * FROM proof");
        Assert.Equal(Terms.Done, second.Run(() => second.Account.UseCode(code)));
        await data.Write("DELETE FROM proof; INSERT INTO proof SELECT * FROM backup");
        // Selecting no server and then the same one again makes the game connect anew, which is
        // when it learns of the loss.
        foreach (string place in (string[])["", $"{Server.Address}"])         // reconnects
            second.Change(() => second.Rooms.Region = new("", place));
        // The game drops the lost account by itself, before the player does anything.
        OnlineGame.Until(() => second.Data.Players.Active.Accounts.Count == 0, second);
        // The first attempt reports the loss instead of quietly creating another account.
        Assert.Equal(Terms.AccountLost, second.Run(second.Account.SignIn));
        code = first.Run(first.Account.CodeForAnotherComputer)!;
        Assert.Equal(Terms.Done, second.Run(() => second.Account.UseCode(code)));
        // The new code leads the second device back to the old account, so nothing has been split.
        Assert.Equal(first.Account.Number, second.Account.Number);
    }

    [Fact]
    public async Task A_gift_is_paid_once_even_if_a_restored_backup_sends_it_again()
    {
        var ann = new OnlineGame(Server.Address, "Ann");
        Assert.Equal(Terms.Done, ann.Run(ann.Account.SignIn));
        int had = ann.Record.Cash;
        await using var data = new Database(global::Server.GameServer.DatabaseOf(Options));
        for (int i = 0; i < 2; i++)
        {
            // The first round sends a real gift. The second puts the server back to an earlier
            // state: an old revision, no progress, and the same letter with the same ID.
            if (i == 0) await SendGift(ann.Account.Number, "Thank you", 500, 0);
            else await data.Write("UPDATE player SET revision = 1; DELETE FROM progress; INSERT INTO letter SELECT * FROM saved");
            // The copy must be made before Ann answers, because her answer deletes the letter.
            if (i == 0) await data.Write("CREATE TABLE saved AS SELECT * FROM letter");
            OnlineGame.Until(() => ann.Friends.Inbox.Count == 1, ann);
            ann.Change(() =>
            {
                var gift = ann.Friends.Inbox[0];
                // The name is built from the letter's ID and the account's number, so it is the
                // same in both rounds. The second grant under this name adds nothing.
                ann.Data.Progress.Grant($"gift:{gift.Id}:{ann.Account.Number}", gift.Gift);
                ann.Data.SaveGameData();
                _ = ann.Friends.Answer(gift, true);
            });
            // The answer travels to the server in the background. The next round may only restore
            // the letter once the first one is gone.
            OnlineGame.Until(() => data.ReadOne<long>("SELECT count(*) FROM letter").Result == 0, ann);
        }
        // The sum is had + 500, not had + 1000.
        Assert.Equal(had + 500, ann.Record.Cash);
        ann.Change(() => ann.Record.Kills++);
        OnlineGame.Until(() => ann.Account.IsSavedOnline, ann);    // includes everything that is missing in the backup
        // The server had lost its progress, so the game must have sent the record of the gift
        // again and not just the new kill.
        Assert.Contains("gift:", await data.ReadOne<string>("SELECT entries FROM progress"));
    }

    [Fact]
    public void A_second_device_gets_all_progress_and_signing_out_keeps_it_separate()
    {
        var first = new OnlineGame(Server.Address, "Ann");
        // Progress from before the first sign-in must reach the account too.
        first.Change(() =>
        {
            (first.Record.Kills, first.Record.Gold) = (42, 900);
            first.Record.OwnedGuns.Add(7);
        });
        Assert.Equal(Terms.Done, first.Run(first.Account.SignIn));
        Assert.True(first.Account.IsSavedOnline);
        string code = first.Run(first.Account.CodeForAnotherComputer)!;

        var second = new OnlineGame(Server.Address, "Somebody");
        // Wrong codes must not keep the device from using the right one afterwards.
        foreach (string wrong in (string[])["AAAA2222", ""])
            Assert.Equal(Terms.WrongCode, second.Run(() => second.Account.UseCode(wrong)));
        Assert.Equal(Terms.Done, second.Run(() => second.Account.UseCode(code)));
        // The second device takes over the account's player, including the name, in place of
        // "Somebody".
        Assert.Equal(("Ann", 42, 900, first.Account.Number),
            (second.Record.PlayerName, second.Record.Kills, second.Record.Gold, second.Account.Number));
        Assert.True(second.Record.OwnedGuns.Contains(7));

        second.Change(() => second.Record.Gold += 50);
        // Signs out right after the change. The first device still has to reach 900 + 50 = 950
        // gold, so the change must not be lost by signing out.
        Assert.Equal(Terms.Done, second.Run(second.Account.SignOut));
        // After signing out, the device shows a separate player without Ann's kills.
        Assert.Equal((0, OnlineState.SignedOut), (second.Record.Kills, second.Account.State));
        OnlineGame.Until(() => first.Record.Gold == 950, first);

        Assert.Equal(Terms.Done, first.Run(first.Account.Delete));
        // Deleting the account leaves the progress on this computer in place.
        Assert.Equal((42, OnlineState.SignedOut), (first.Record.Kills, first.Account.State));
        second.Change(() => second.Record.Kills = 5);              // as a different player
        Assert.Equal(Terms.Done, second.Run(second.Account.SignIn));
        // Signing in goes back to Ann's player, whose 42 kills and 950 gold were kept on this
        // device. The 5 kills stay with the other player until they are merged.
        Assert.Equal((42, 950), (second.Record.Kills, second.Record.Gold));
        second.Change(() => second.Data.Players.MergeWith(second.Data.Players.MergeCandidates.First()));
        // Merging adds up both players: 42 + 5 = 47.
        Assert.Equal(47, second.Record.Kills);
    }

    [Fact]
    public async Task Progress_is_the_same_on_all_servers_and_signing_out_of_one_changes_nothing_on_the_others()
    {
        string other = Path.Combine(Folder, "other");
        // A second server with data of its own, on a free port that the system chooses.
        await using var second = await global::Server.GameServer.Start(new() { Port = 0, Data = other, IsLocal = true });
        var ann = new OnlineGame(Server.Address, "Ann");
        void SwitchTo(ServerAddress server) => ann.Change(() => ann.Rooms.Region = new("", server.ToString()));
        ann.Change(() => (ann.Record.Gold, ann.Record.Kills, ann.Record.Level) = (900, 5000, 30));
        Assert.Equal(Terms.Done, ann.Run(ann.Account.SignIn));
        long number = ann.Account.Number;
        // These 40 gold exist only in the game when it changes servers, so they show whether
        // unsent progress comes along.
        ann.Change(() => ann.Record.Gold += 40);                   // not sent yet

        SwitchTo(second.Address);
        // Accounts belong to one server. On a server that doesn't know Ann yet, her number is 0.
        Assert.Equal(0, ann.Account.Number);
        Assert.Equal(Terms.Done, ann.Run(ann.Account.SignIn));
        // The new account starts with everything the game has, 900 + 40 gold included.
        Assert.Equal((940, 30), (ann.Record.Gold, ann.Record.Level));
        Assert.Equal(Terms.Done, ann.Run(ann.Account.SignOut));
        SwitchTo(Server.Address);
        Assert.Equal(Terms.Done, ann.Run(ann.Account.SignIn));
        // Back on the first server she has her old number again, and signing out of the other
        // server has taken nothing away.
        Assert.Equal((number, 940, 5000, 30), (ann.Account.Number, ann.Record.Gold, ann.Record.Kills, ann.Record.Level));
        string code = ann.Run(ann.Account.CodeForAnotherComputer)!;
        var device = new OnlineGame(Server.Address);
        Assert.Equal(Terms.Done, device.Run(() => device.Account.UseCode(code)));
        // A fresh device knows just what the first server sends it. So the 40 gold have arrived
        // there as well.
        Assert.Equal((940, 5000), (device.Record.Gold, device.Record.Kills));
    }

    [Fact]
    public void Using_a_code_keeps_the_previous_player_and_account_available()
    {
        var (ann, eve) = (new OnlineGame(Server.Address, "Ann"), new OnlineGame(Server.Address, "Eve"));
        ann.Change(() => (ann.Record.Gold, ann.Record.Kills) = (900, 50));
        eve.Change(() => (eve.Record.Gold, eve.Record.Kills) = (3, 7));
        Assert.Equal((Terms.Done, Terms.Done), (ann.Run(ann.Account.SignIn), eve.Run(eve.Account.SignIn)));
        long number = ann.Account.Number;
        string code = eve.Run(eve.Account.CodeForAnotherComputer)!;
        Assert.Equal(Terms.Done, ann.Run(() => ann.Account.UseCode(code)));
        // The code switches Ann's game to Eve's player and account. It doesn't mix the two
        // records.
        Assert.Equal(("Eve", 3, eve.Account.Number), (ann.Record.PlayerName, ann.Record.Gold, ann.Account.Number));
        // Ann's own player waits on this device and can be merged or selected again.
        Assert.Equal("Ann", ann.Data.Players.SummaryOf(ann.Data.Players.MergeCandidates.First()).Name);
        Assert.Equal(Terms.Done, ann.Run(ann.Account.SignOut));
        // Both sides are sorted, so the test doesn't depend on the order of the known accounts.
        Assert.Equal(new[] { number, eve.Account.Number }.Order(), ann.Account.KnownAccounts.Select(static a => a.Number).Order());
        Assert.Equal(Terms.Done, ann.Run(() => ann.Account.SignInAs(number)));
        // Ann's 900 gold have neither been replaced by Eve's 3 nor added to them.
        Assert.Equal(("Ann", 900, number), (ann.Record.PlayerName, ann.Record.Gold, ann.Account.Number));
    }

    [Fact]
    public void Invitations_from_the_servers_computer_contain_its_address_on_the_network()
    {
        string address = new OnlineGame(Server.Address with { Host = "localhost" }).Friends.ServerAddress;
        // Finds the local address that leads to an outside host. It is null on a computer without
        // a network, where the invitation has to keep "localhost".
        bool hasNetwork = Transport.LocalAddressTowards(IPAddress.Parse("203.0.113.1")) is not null;
        Assert.Equal(hasNetwork, !address.StartsWith("localhost"));
        // Only the host is replaced. Port and key stay, so friends still reach and recognize the
        // same server.
        Assert.EndsWith($":{Server.Address.Port}#{Server.Address.Key}", address);
    }

    /// <summary>Only Linux lets the test replace the folder where games find the server.</summary>
    [Theory]
    [InlineData(true), InlineData(false)]
    public void Owners_of_a_server_can_play_online_without_entering_its_address(bool isForOthers)
    {
        const string variable = "XDG_DATA_HOME";
        if (!OperatingSystem.IsLinux()) return;
        string? before = Environment.GetEnvironmentVariable(variable);
        // Must be set before LocalServerFile.Folder is read below, or the test would use the real
        // folder of whoever runs it.
        Environment.SetEnvironmentVariable(variable, Folder);
        try
        {
            // Tells whether the game has asked for the local server, which is what would start
            // one.
            bool isConnecting = false;
            var game = new OnlineGame(null, localServer: () =>            // started before the server
            {
                isConnecting = true;
                return Task.FromResult(Server.Address);
            });
            Directory.CreateDirectory(LocalServerFile.Folder);
            // The last argument is the address for other players, or null if the server is for its
            // owner alone.
            using var file = LocalServerFile.Put(LocalServerFile.Folder, Server.Address, isForOthers ? Server.Address : null);
            // Compares two truth values: the game must leave NoServer exactly when the server is
            // for others.
            OnlineGame.Until(() => game.Account.State != OnlineState.NoServer == isForOthers, game);
            game.Change(game.Rooms.ConnectInAdvance);
            game.Change(static () => { });                        // the connection begins in the next frame
            Assert.Equal(isForOthers, isConnecting);              // or players without a server would start one that nobody uses
        }
        finally { Environment.SetEnvironmentVariable(variable, before); }
    }

    [Fact]
    public void Two_people_on_one_computer_have_an_account_each()
    {
        var game = new OnlineGame(Server.Address, "Ann");
        game.Change(() => game.Record.Kills = 50);
        Assert.Equal(Terms.Done, game.Run(game.Account.SignIn));
        long number = game.Account.Number;
        Assert.Equal(Terms.Done, game.Run(game.Account.SignOut));
        // After Ann signs out, the record belongs to another player, so Ben's name and kills don't
        // touch hers.
        game.Change(() => (game.Record.PlayerName, game.Record.Kills) = ("Ben", 3));
        Assert.Equal(Terms.Done, game.Run(game.Account.SignInAsActivePlayer));
        // Ben gets an account of his own instead of Ann's, which this computer still knows.
        Assert.NotEqual(number, game.Account.Number);
        Assert.Equal(("Ben", 3, 2), (game.Record.PlayerName, game.Record.Kills, game.Account.KnownAccounts.Count));
        Assert.Equal(Terms.Done, game.Run(game.Account.SignOut));
        Assert.Equal(Terms.Done, game.Run(() => game.Account.SignInAs(number)));
        // Returning to Ann brings back her 50 kills without Ben's 3.
        Assert.Equal(("Ann", 50), (game.Record.PlayerName, game.Record.Kills));
    }

    [Fact]
    public void Two_computers_that_both_signed_in_first_are_joined_without_losing_or_doubling_anything()
    {
        OnlineGame desktop = new(Server.Address, "Ann"), laptop = new(Server.Address, "Annie");
        desktop.Change(() => (desktop.Record.Kills, desktop.Record.Gold) = (100, 500));
        laptop.Change(() => (laptop.Record.Kills, laptop.Record.Gold) = (40, 70));
        // Signing in separately creates two accounts, which the rest of the test joins.
        Assert.Equal((Terms.Done, Terms.Done), (desktop.Run(desktop.Account.SignIn), laptop.Run(laptop.Account.SignIn)));
        string code = desktop.Run(desktop.Account.CodeForAnotherComputer)!;
        Assert.Equal(Terms.Done, laptop.Run(() => laptop.Account.UseCode(code)));
        // The code made the laptop use the desktop's account and left its former player as the
        // only candidate. Merging gives 100 + 40 = 140 kills and 500 + 70 = 570 gold.
        laptop.Change(() => laptop.Data.Players.MergeWith(laptop.Data.Players.MergeCandidates.Single()));
        OnlineGame.Until(() => desktop.Record.Kills == 140, desktop, laptop);

        code = laptop.Run(laptop.Account.CodeForAnotherComputer)!;
        Assert.Equal(Terms.Done, desktop.Run(() => desktop.Account.UseCode(code)));
        // Using a code in the other direction must offer nothing to merge, or the same progress
        // could be added twice.
        Assert.Empty(desktop.Data.Players.MergeCandidates);
        desktop.Change(() => desktop.Record.Gold -= 20);
        // Spending must arrive as well: 570 - 20 = 550.
        OnlineGame.Until(() => laptop.Record.Gold == 550, desktop, laptop);
        Assert.Equal((140, 550, "Ann", 140, "Ann"), (desktop.Record.Kills, desktop.Record.Gold, desktop.Record.PlayerName,
            laptop.Record.Kills, laptop.Record.PlayerName));
    }

    /// <summary>Copies the files of a folder, as a backup program does.</summary>
    static void Copy(string from, string to)
    {
        Directory.CreateDirectory(to);
        // Replaces files of the same name but leaves others in the target folder. Subfolders are
        // not copied.
        foreach (string file in Directory.GetFiles(from)) File.Copy(file, Path.Combine(to, Path.GetFileName(file)), overwrite: true);
    }

    [Fact]
    public void A_restored_backup_replaces_no_newer_progress_and_can_get_it_back()
    {
        string folder = Path.Combine(Folder, "player"), backup = Path.Combine(Folder, "backup");
        // Each call is a new start of the game with the same folder. The previous game's storage
        // must be closed before.
        OnlineGame Start() => new(Server.Address, folder: folder);
        var ann = Start();
        ann.Change(() => ann.Record.Kills = 20);
        Assert.Equal(Terms.Done, ann.Run(ann.Account.SignIn));
        ann.World.Storage.Close();
        // The backup contains 20 kills and the signed-in account.
        Copy(folder, backup);
        ann = Start();
        OnlineGame.Until(() => ann.Account.State == OnlineState.SignedIn, ann);
        ann.Change(() => ann.Record.Kills += 50);
        // The server now has 20 + 50 = 70 kills, which the backup doesn't know about.
        OnlineGame.Until(() => ann.Account.IsSavedOnline, ann);
        ann.World.Storage.Close();

        Copy(backup, folder);
        ann = Start();
        // The restored game goes from 20 to 100 kills. That is more than the server's 70, so a
        // mere comparison of totals would hide that 50 are missing.
        ann.Change(() => ann.Record.Kills += 80);                  // more than was lost, before the server answers
        OnlineGame.Until(() => ann.Account.HasUnmergedProgress, ann);
        // Until the player agrees to merge, the server's progress is kept apart and the local
        // kills stay as they are.
        Assert.Equal(100, ann.Record.Kills);
        ann.Change(ann.Account.MergeProgress);
        // The 20 kills that both sides share count once: 20 + 50 + 80 = 150.
        OnlineGame.Until(() => ann.Record.Kills == 150 && !ann.Account.HasUnmergedProgress, ann);
        ann.World.Storage.Close();
    }

    [Fact]
    public async Task Progress_from_before_the_first_merge_with_a_server_can_be_restored_by_hand()
    {
        string folder = Path.Combine(Folder, "player");
        var ann = new OnlineGame(Server.Address, folder: folder);
        ann.Change(() => ann.Record.Gold = 900);
        Assert.Equal(Terms.Done, ann.Run(ann.Account.SignIn));
        long number = ann.Account.Number;
        // The code itself is not used. After asking for one, the game merges progress from the
        // server without a question. Without this step, as in the test of the malicious server,
        // the same entry stays unmerged.
        ann.Run(ann.Account.CodeForAnotherComputer);
        await using (var data = new Database(global::Server.GameServer.DatabaseOf(Options)))
            await data.Write("UPDATE progress SET entries = '{\"gold-thief\":{\"r\":900}}'; UPDATE player SET revision = 99");
        // A change makes the game save, and thereby meet the higher revision and the foreign entry
        // on the server.
        ann.Change(() => ann.Record.Kills++);
        // The entry spends 900 gold, so the merge leaves 900 - 900 = 0.
        OnlineGame.Until(() => ann.Record.Gold == 0, ann);
        ann.World.Storage.Close();

        // There must be exactly one copy from before the merge. Its name contains the host of the
        // server.
        string copy = Assert.Single(Directory.GetFiles(folder, "*.before-127.0.0.1-*"));
        // Cuts the name off at ".before-", which gives the name of the player's file, and puts the
        // copy in its place. The storage had to be closed first.
        File.Move(copy, copy[..copy.IndexOf(".before-")], overwrite: true);
        ann = new OnlineGame(Server.Address, folder: folder);
        // The copy is from before the first sign-in, so the game knows no account at this point.
        OnlineGame.Until(() => ann.Account.State == OnlineState.SignedOut, ann);
        Assert.Equal(Terms.Done, ann.Run(ann.Account.SignIn));
        Assert.Equal((900, false), (ann.Record.Gold, ann.Account.HasUnmergedProgress));
        // With a new account, the server's spoiled progress no longer belongs to this player.
        Assert.NotEqual(number, ann.Account.Number);
        ann.World.Storage.Close();
    }

    /// <summary>The player has agreed to merge progress from the server.</summary>
    [Theory]
    [InlineData("{\"cash+x\":{\"r\":-5}}"), InlineData("{\"cash-x\":{\"r\":1000000000000}}")]
    public async Task Impossible_progress_from_a_server_is_ignored(string entries)
    {
        var ann = new OnlineGame(Server.Address, "Ann");
        ann.Change(() => ann.Record.Cash = 900);
        Assert.Equal(Terms.Done, ann.Run(ann.Account.SignIn));
        // Makes the game merge what the server sends without asking, so that the amount itself
        // must be the reason for ignoring the entry.
        ann.Run(ann.Account.CodeForAnotherComputer);
        await using var data = new Database(global::Server.GameServer.DatabaseOf(Options));
        await data.Write("UPDATE progress SET entries = @entries; UPDATE player SET revision = 99", new { entries });
        ann.Change(() => ann.Record.Kills++);
        // Waits until the server has stored a later revision than the 99 written above, which
        // means that the game has exchanged progress with it.
        OnlineGame.Until(() => data.ReadOne<long>("SELECT revision FROM player").Result > 99, ann);
        // Gives the game more frames to handle the answer, because the next check expects that
        // nothing happens.
        for (int i = 0; i < 50; i++) ann.Change(static () => { });
        // The cash is unchanged, and the game doesn't claim that its progress is saved on this
        // server.
        Assert.Equal((900, false), (ann.Record.Cash, ann.Account.IsSavedOnline));
    }

    [Fact]
    public async Task A_malicious_server_can_not_spend_a_players_money()
    {
        var ann = new OnlineGame(Server.Address, "Ann");
        ann.Change(() => ann.Record.Gold = 900);
        Assert.Equal(Terms.Done, ann.Run(ann.Account.SignIn));
        await using (var data = new Database(global::Server.GameServer.DatabaseOf(Options)))
            await data.Write("UPDATE progress SET entries = '{\"gold-thief\":{\"r\":900}}'; UPDATE player SET revision = 99");
        // Makes the game save and so receive the entry that spends all 900 gold.
        ann.Change(() => ann.Record.Kills++);
        OnlineGame.Until(() => ann.Account.HasUnmergedProgress, ann);
        // Nobody has agreed to a merge here, so the entry is reported as unmerged and the gold
        // stays.
        Assert.Equal(900, ann.Record.Gold);
    }

    [Fact]
    public void Requests_fail_immediately_without_a_server()
    {
        // Without an address and with no local server to find, requests have nowhere to go. They
        // must return a result that says so instead of throwing or waiting.
        var alone = new OnlineGame(null, "Ann");
        Assert.Equal(Terms.NoServer, alone.Run(alone.Account.SignIn));
        Assert.Equal(OnlineState.NoServer, alone.Account.State);
        Assert.Equal(Terms.NoServer, alone.Run(() => alone.Friends.SendRequest("Ben")).Problem);
        Assert.Null(alone.Run(alone.Account.CodeForAnotherComputer));
    }

    [Fact]
    public void The_game_connects_as_soon_as_the_server_starts()
    {
        bool isRunning = false;
        // The search for the local server fails until the flag changes, like a server that is
        // still starting.
        var ann = new OnlineGame(null, "Ann",
            () => isRunning ? Task.FromResult(Server.Address) : throw new ServiceException(null, "Not yet."));
        var options = new RoomOptions("DeathMatch", new Dictionary<string, string>());
        Assert.Equal(Terms.NoServer, ann.Run(() => ann.Rooms.QuickPlay(options)).Problem);
        isRunning = true;
        // The same game tries again, so the earlier failure must not have been remembered.
        using var room = ann.Run(() => ann.Rooms.QuickPlay(options)).Link;
        Assert.NotNull(room);
    }

    /// <summary>Most private connections get a new address from time to time.</summary>
    [Fact]
    public void Players_keep_their_account_when_the_address_of_the_server_changes()
    {
        var ann = new OnlineGame(Server.Address, "Ann");
        Assert.Equal(Terms.Done, ann.Run(ann.Account.SignIn));
        long number = ann.Account.Number;
        // Only the host differs, while port and key stay the same. The account must therefore be
        // found by something other than the host name.
        ann.Change(() => ann.Rooms.Region = new("", (Server.Address with { Host = "localhost" }).ToString()));
        OnlineGame.Until(() => ann.Account.Number == number, ann);
    }

    /// <summary>Friends can't see where a guest plays.</summary>
    [Fact]
    public async Task Players_who_press_play_before_the_game_has_signed_in_join_with_their_account()
    {
        string folder = Path.Combine(Folder, "player");
        // This first run just creates the account and leaves it in the folder for the next start.
        var ann = new OnlineGame(Server.Address, "Ann", folder: folder);
        Assert.Equal(Terms.Done, ann.Run(ann.Account.SignIn));
        ann.World.Storage.Close();
        ann = new OnlineGame(Server.Address, folder: folder);
        // Nothing has signed in explicitly since the restart, so the request to play has to wait
        // for the account.
        var result = ann.Run(() => ann.Rooms.QuickPlay(new("DeathMatch", new Dictionary<string, string>())));
        ann.World.Storage.Close();
        using var member = await new RoomMember((RoomClient)result.Link!).HasJoined();
        // The room's own list of members must name an account for Ann.
        Assert.NotEqual("", member.Link.Room.Members[0][MemberKeys.Account]);
    }

    [Fact]
    public void The_game_starts_again_on_the_selected_server()
    {
        string folder = Path.Combine(Folder, "player");
        var ann = new OnlineGame(null, "Ann", folder: folder);
        // The selection is made while the game runs and not passed to the constructor, so the
        // folder is the only way for the next start to know it.
        ann.Change(() => OnlineServices.Rooms.Region = new("typed", $"{Server.Address}"));
        Assert.Equal(Terms.Done, ann.Run(ann.Account.SignIn));
        long number = ann.Account.Number;
        ann.World.Storage.Close();
        ann = new OnlineGame(null, folder: folder);
        ann.Change(() => ann.Record.Kills++);
        // The second start neither gets an address nor signs in. Being saved online shows that it
        // did both by itself.
        OnlineGame.Until(() => ann.Account.IsSavedOnline, ann);
        Assert.Equal(number, ann.Account.Number);
        ann.World.Storage.Close();
    }

    [Fact]
    public void Rounds_won_in_a_team_count_for_the_players_country()
    {
        var ann = new OnlineGame(Server.Address, "Ann");
        ann.Change(() => (ann.Record.CountryId, ann.Record.Kills) = (4, 1));
        // Both wins happen before the sign-in, so they have to be kept and sent later.
        for (int round = 0; round < 2; round++) ann.Change(() => OnlineServices.Ranks.AddTeamWin());
        Assert.Equal(Terms.Done, ann.Run(ann.Account.SignIn));
        var ranking = ann.Run(() => OnlineServices.Ranks.Read(RankKind.Countries))!;
        var country = Assert.Single(ranking.Rows);
        // The row has country 4, a score of 2 for the two rounds, and is marked as Ann's. Her
        // country is first in the ranking.
        Assert.Equal((4, 2, true, 1), (country.CountryId, country.Score, country.IsMine, ranking.Own));
        ann.Change(() => ann.Record.CountryId = 9);
        // Country 9 has won no rounds, so it has no place. The earlier wins don't move along with
        // the player.
        Assert.Equal(0, ann.Run(() => OnlineServices.Ranks.Read(RankKind.Countries))!.Own);
    }

    /// <summary>Otherwise players of one match would have different rules until they start the game again.</summary>
    [Fact]
    public void Changed_values_of_the_server_apply_to_the_next_match()
    {
        var ann = new OnlineGame(Server.Address, "Ann");
        var options = new RoomOptions("DeathMatch", new Dictionary<string, string>());
        foreach (int health in (int[])[150, 250])
        {
            File.WriteAllText(Path.Combine(Folder, "values.json"), $$"""{ "maxHealth": {{health}} }""");
            // The room is closed at the end of each round, so the second round joins a new match
            // and has to fetch the changed file.
            using var room = ann.Run(() => ann.Rooms.QuickPlay(options)).Link;
            // The values are read from the current world, so Ann's must be entered first.
            using var visit = ann.World.Enter();
            Assert.Equal(health, GameValues.MaxHealth);
        }
    }

    /// <summary>Players would take the long frames while the game starts for a slow server.</summary>
    [Fact]
    public async Task The_round_trip_time_of_a_server_is_measured_without_waiting_for_frames()
    {
        using var relay = new TcpListener(IPAddress.Loopback, 0);
        relay.Start();
        // The game reaches the server through the relay, which sees when the game closes a
        // connection.
        OnlineGame ann = new(Server.Address with { Host = "127.0.0.1", Port = ((IPEndPoint)relay.LocalEndpoint).Port });
        ann.World.Step(Engine.World.PhysicsStep);                 // the only frame
        // WhenAny returns the relay that ended first. The second await passes on its exception, if
        // there was one. No frame follows, so the game must finish measuring and close that
        // connection without one.
        await (await Task.WhenAny(Relay(), Relay()).WaitAsync(Timeout)); // the game keeps one connection and closes the measured one

        async Task Relay()
        {
            using var game = await relay.AcceptTcpClientAsync();
            using var server = new TcpClient("127.0.0.1", Server.Address.Port);
            // Answers are copied in the background. This copy is not awaited, because the relay
            // should end when the game closes its side.
            _ = server.GetStream().CopyToAsync(game.GetStream());
            await game.GetStream().CopyToAsync(server.GetStream());
        }
    }

    /// <summary>Happens when the server's data was lost, or its address is used by another server.</summary>
    [Fact]
    public void A_changed_server_key_is_reported_and_the_new_address_works()
    {
        var options = new RoomOptions("DeathMatch", new Dictionary<string, string>());
        // Host and port are right but the key is not, as if another server had taken over the
        // address.
        var ann = new OnlineGame(Server.Address with { Key = new('0', 64) }, "Ann");
        Assert.Equal(Terms.OtherServer, ann.Run(() => ann.Rooms.QuickPlay(options)).Problem);
        // Signing in must name the same reason as joining a room, so that the player learns why
        // neither works.
        Assert.Equal(Terms.OtherServer, ann.Run(() => ann.Account.SignIn()));
        // Entering the address with the server's present key is enough. The game needs no new
        // start.
        ann.Change(() => OnlineServices.Rooms.Region = new("typed", $"{Server.Address}"));
        using var room = ann.Run(() => ann.Rooms.QuickPlay(options)).Link;
        Assert.NotNull(room);
    }
}
