/*
 * Tests accounts, progress, friends and rooms through the game's own services, with several games
 * in one process. Each Copy has its own World, which stands still until Play, Ask or Until steps
 * it. A test in which one game reacts to another therefore has to pass both to Until. Some tests
 * also change the server's database directly to imitate a restored backup or a hostile server.
 */
using Content;
using Engine;
using Game.Core;
using Game.Services;
using Game.Services.Server;
using Network.Service;
using Server.Data;

namespace Tests;

/// <summary>The game's online features, with several games that share a server.</summary>
public sealed class GameTests : ServerTest
{
    /// <summary>
    /// A static constructor runs once, before the first Copy exists, so all worlds find the content
    /// registered.
    /// </summary>
    static GameTests() => GameContent.Register();

    /// <summary>The part of a game that communicates with the server.</summary>
    sealed class Copy
    {
        public readonly World World = new();
        readonly IAccount account;
        readonly IFriends friends;
        readonly DataManager data;

        /// <summary>
        /// With a null address the connection depends on thisComputer, whose default throws, so
        /// such a game has no server. The data manager is attached before the connection begins,
        /// and the name is set last.
        /// </summary>
        public Copy(ServerAddress? address, string name = "", Func<Task<ServerAddress>>? thisComputer = null, string folder = "")
        {
            using var visit = World.Enter();
            if (folder != "") World.Storage.SetFolder(folder);
            data = World.Add("data").Attach(new DataManager());
            ServiceConnection.Begin(World, address, thisComputer ?? (static () => throw new ServiceException(null, "There is none.")));
            (account, friends) = (OnlineServices.Account, OnlineServices.Friends);
            if (name != "") data.Gamedata.PlayerName = name;
        }

        /// <summary>Runs game code.</summary>
        public void Play(Action what)
        {
            // The code runs during the step below, not at once. Saving directly after it makes the
            // change part of the stored progress, and callers can check the result as soon as Play
            // returns.
            World.Post(() =>
            {
                what();
                data.SaveGameData(compulsory: true);
            });
            World.Step(World.PhysicsStep);
        }

        public DataManager Data => Here(data);

        /// <summary>
        /// Tests call services from outside a step, where another copy's world may be current.
        /// Passing a service through here switches to this copy's world first.
        /// </summary>
        T Here<T>(T service)
        {
            World.MakeCurrent();
            return service;
        }

        /// <summary>Runs a request in this game's world.</summary>
        public IAccount Account => Here(account);
        public IFriends Friends => friends;
        /// <summary>
        /// Asks the data manager each time, because signing in or out can change which player is
        /// loaded.
        /// </summary>
        public Game.Core.Saved.GameData Record => data.Gamedata;

        /// <summary>Runs a request as if the player had pressed a button.</summary>
        public T Ask<T>(Func<Task<T>> what, params Copy[] others)
        {
            // Stays null until a step has run the posted code, so the condition below has to allow
            // for null.
            Task<T>? answer = null;
            World.Post(() => answer = what());
            Until(() => answer?.IsCompleted == true, [this, .. others]);
            // The task has completed, so Result doesn't block. If the request failed, it throws
            // here and the test fails.
            return answer!.Result;
        }

        public static void Until(Func<bool> reached, params Copy[] all)
        {
            // The condition is checked before the first step, so nothing moves if it already
            // holds. The short sleep gives the server time to answer between steps, and the
            // deadline turns an endless wait into a failed test.
            for (var end = DateTime.UtcNow + Patience; !reached(); Thread.Sleep(2))
            {
                foreach (var copy in all) copy.World.Step(World.PhysicsStep);
                Assert.True(DateTime.UtcNow < end, "It never came to that.");
            }
        }
    }

    [Fact]
    public void Friends_find_each_other_by_name()
    {
        var (ann, ben) = (new Copy(Server.Address, "Ann"), new Copy(Server.Address, "Ben"));
        Assert.Equal((Terms.Done, Terms.Done), (ann.Ask(ann.Account.SignIn), ben.Ask(ben.Account.SignIn)));
        Assert.Equal(Terms.NobodyOfThatName, ann.Ask(() => ann.Friends.SendRequest("Bert")));
        Assert.Equal(Terms.Done, ann.Ask(() => ann.Friends.SendRequest("Ben")));
        // Ann's game must be stepped too, although the condition only looks at Ben's inbox.
        Copy.Until(() => ben.Friends.Inbox.Count == 1, ann, ben);
        Assert.Equal((InboxMessageKind.FriendRequest, "Ann"), (ben.Friends.Inbox[0].Kind, ben.Friends.Inbox[0].FromName));
        ben.World.Post(() => ben.Friends.Answer(ben.Friends.Inbox[0], true));
        // Each pattern matches a list with exactly one friend, so a duplicate entry would fail as
        // well.
        Copy.Until(() => ann.Friends.All is [{ Name: "Ben", IsOnline: true }] && ben.Friends.All is [{ Name: "Ann" }], ann, ben);
    }

    [Fact]
    public async Task A_gift_is_paid_once_even_if_a_restored_backup_sends_it_again()
    {
        var ann = new Copy(Server.Address, "Ann");
        Assert.Equal(Terms.Done, ann.Ask(ann.Account.SignIn));
        // The expected sum is relative, because a new player may already have some cash.
        int had = ann.Record.Cash;
        await using var data = new Database(global::Server.GameServer.DatabaseOf(Options));
        // Round 0 sends a real gift. Round 1 puts the same letter back, as a restored backup
        // would, and the game must take it without adding the cash again.
        for (int i = 0; i < 2; i++)
        {
            if (i == 0) await Give(ann.Account.Number, "Thank you", 500, 0);
            else await data.Write("UPDATE player SET revision = 1; DELETE FROM progress; INSERT INTO letter SELECT * FROM saved");
            // The copy is made before the game accepts the gift, because accepting removes the
            // letter from the table.
            if (i == 0) await data.Write("CREATE TABLE saved AS SELECT * FROM letter");
            Copy.Until(() => ann.Friends.Inbox.Count == 1, ann);
            ann.Play(() =>
            {
                var gift = ann.Friends.Inbox[0];
                // The key consists of the letter's ID and the account number, both the same in
                // round 1. The second grant therefore changes nothing, and the total is had + 500,
                // not had + 1000.
                ann.Data.Progress.Grant($"gift:{gift.Id}:{ann.Account.Number}", gift.Gift);
                // The grant is saved before the letter is answered. If the game stopped in
                // between, the letter would still be there and its key would prevent a second
                // payment. In the opposite order the gift could be lost.
                ann.Data.SaveGameData(compulsory: true);
                ann.Friends.Answer(gift, true);
            });
            Copy.Until(() => data.ReadOne<long>("SELECT count(*) FROM letter").Result == 0, ann);
        }
        Assert.Equal(had + 500, ann.Record.Cash);
        // A new change gives the game a reason to send its progress again.
        ann.Play(() => ann.Record.Kills++);
        Copy.Until(() => ann.Account.IsSavedOnline, ann);         // includes everything that is missing in the backup
        Assert.Contains("gift:", await data.ReadOne<string>("SELECT entries FROM progress"));
    }

    [Fact]
    public void A_second_device_gets_all_progress_and_signing_out_keeps_it_separate()
    {
        var first = new Copy(Server.Address, "Ann");
        // This is earned before there is an account, so signing in has to upload it.
        first.Play(() =>
        {
            (first.Record.Kills, first.Record.Gold) = (42, 900);
            first.Record.OwnedGuns.Add(7);
        });
        Assert.Equal(Terms.Done, first.Ask(first.Account.SignIn));
        Assert.True(first.Account.IsSavedOnline);
        string code = first.Ask(first.Account.CodeForAnotherComputer)!;

        var second = new Copy(Server.Address, "Somebody");
        Assert.Equal(Terms.WrongCode, second.Ask(() => second.Account.UseCode("AAAA2222")));
        Assert.Equal(Terms.Done, second.Ask(() => second.Account.UseCode(code)));
        Assert.Equal(("Ann", 42, 900, first.Account.Number),
            (second.Record.PlayerName, second.Record.Kills, second.Record.Gold, second.Account.Number));
        Assert.True(second.Record.OwnedGuns.Contains(7));

        // Signing out right after this change must still send it: the first device is expected to
        // reach 900 + 50 = 950.
        second.Play(() => second.Record.Gold += 50);
        Assert.Equal(Terms.Done, second.Ask(second.Account.SignOut));
        // After signing out, the device shows an empty player, so new progress doesn't mix with
        // the account's.
        Assert.Equal((0, AccountState.SignedOut), (second.Record.Kills, second.Account.State));
        Copy.Until(() => first.Record.Gold == 950, first);

        // Deleting the account signs this device out but leaves its player's progress in place.
        Assert.Equal(Terms.Done, first.Ask(first.Account.Delete));
        Assert.Equal((42, AccountState.SignedOut), (first.Record.Kills, first.Account.State));
        second.Play(() => second.Record.Kills = 5);               // as a different player
        Assert.Equal(Terms.Done, second.Ask(second.Account.SignIn));
        // Signing in brings the earlier player back, although the first device has deleted the
        // account. The 5 kills made meanwhile are not added by themselves but wait in
        // MergeCandidate.
        Assert.Equal((42, 950), (second.Record.Kills, second.Record.Gold));
        second.Play(() => second.Data.Players.MergeWith(second.Data.Players.MergeCandidate!));
        // Merging adds the two players' counts: 42 + 5 = 47.
        Assert.Equal(47, second.Record.Kills);
    }

    [Fact]
    public async Task Progress_is_the_same_on_all_servers_and_signing_out_of_one_changes_nothing_on_the_others()
    {
        string other = Path.Combine(Folder, "other");
        await using var second = await global::Server.GameServer.Start(new() { Port = 0, Data = other, IsLocal = true });
        var ann = new Copy(Server.Address, "Ann");
        // Changing the region switches the server. It happens inside Play, so it runs in the
        // game's world and is saved.
        void Go(ServerAddress to) => ann.Play(() => Rooms(ann).Region = new("", to.ToString()));
        ann.Play(() => (ann.Record.Gold, ann.Record.Kills, ann.Record.Level) = (900, 5000, 30));
        Assert.Equal(Terms.Done, ann.Ask(ann.Account.SignIn));
        long number = ann.Account.Number;
        ann.Play(() => ann.Record.Gold += 40);                    // not sent yet

        Go(second.Address);
        // The account number belongs to one server, so it is 0 until the player signs in on the
        // second.
        Assert.Equal(0, ann.Account.Number);
        Assert.Equal(Terms.Done, ann.Ask(ann.Account.SignIn));
        // The 40 gold never sent to the first server are included, since the progress comes from
        // the game itself.
        Assert.Equal((940, 30), (ann.Record.Gold, ann.Record.Level));
        Assert.Equal(Terms.Done, ann.Ask(ann.Account.SignOut));
        Go(Server.Address);
        Assert.Equal(Terms.Done, ann.Ask(ann.Account.SignIn));
        // Back on the first server the player gets the old account number again, and the total is
        // 940 there too, not 900.
        Assert.Equal((number, 940, 5000, 30), (ann.Account.Number, ann.Record.Gold, ann.Record.Kills, ann.Record.Level));
        string code = ann.Ask(ann.Account.CodeForAnotherComputer)!;
        // A new game has no progress of its own, so what it shows after using the code must have
        // come from the server.
        var computer = new Copy(Server.Address);
        Assert.Equal(Terms.Done, computer.Ask(() => computer.Account.UseCode(code)));
        Assert.Equal((940, 5000), (computer.Record.Gold, computer.Record.Kills));
    }

    [Fact]
    public void Using_a_code_keeps_the_previous_player_and_account_available()
    {
        var (ann, eve) = (new Copy(Server.Address, "Ann"), new Copy(Server.Address, "Eve"));
        ann.Play(() => (ann.Record.Gold, ann.Record.Kills) = (900, 50));
        eve.Play(() => (eve.Record.Gold, eve.Record.Kills) = (3, 7));
        Assert.Equal((Terms.Done, Terms.Done), (ann.Ask(ann.Account.SignIn), eve.Ask(eve.Account.SignIn)));
        long number = ann.Account.Number;
        string code = eve.Ask(eve.Account.CodeForAnotherComputer)!;
        Assert.Equal(Terms.Done, ann.Ask(() => ann.Account.UseCode(code)));
        Assert.Equal(("Eve", 3, eve.Account.Number), (ann.Record.PlayerName, ann.Record.Gold, ann.Account.Number));
        // Ann's progress isn't overwritten by Eve's but stays on the device as the merge
        // candidate.
        Assert.Equal("Ann", ann.Data.Players.SummaryOf(ann.Data.Players.MergeCandidate!).Name);
        Assert.Equal(Terms.Done, ann.Ask(ann.Account.SignOut));
        // Both accounts remain known after signing out, whichever was used last. Sorting makes the
        // order irrelevant.
        Assert.Equal(new[] { number, eve.Account.Number }.Order(), ann.Account.KnownAccounts.Select(static a => a.Number).Order());
        Assert.Equal(Terms.Done, ann.Ask(() => ann.Account.SignInAs(number)));
        Assert.Equal(("Ann", 900, number), (ann.Record.PlayerName, ann.Record.Gold, ann.Account.Number));
    }

    [Fact]
    public async Task A_malicious_server_can_not_spend_a_players_money()
    {
        var ann = new Copy(Server.Address, "Ann");
        ann.Play(() => ann.Record.Gold = 900);
        Assert.Equal(Terms.Done, ann.Ask(ann.Account.SignIn));
        // Replaces the stored progress with an entry the player never made. The raised revision
        // makes the server's state look newer than the one the game knows.
        await using (var data = new Database(global::Server.GameServer.DatabaseOf(Options)))
            await data.Write("UPDATE progress SET entries = '{\"gold-thief\":{\"r\":900}}'; UPDATE player SET revision = 99");
        ann.Play(() => ann.Record.Kills++);
        // The game must notice the foreign entry and report it as unmerged instead of applying it,
        // so the gold stays at 900.
        Copy.Until(() => ann.Account.HasUnmergedProgress, ann);
        Assert.Equal(900, ann.Record.Gold);
    }

    /// <summary>
    /// Enters the world because the service depends on which one is current, and leaves it again on
    /// return.
    /// </summary>
    static IRooms Rooms(Copy copy) { using (copy.World.Enter()) return OnlineServices.Rooms; }

    [Fact]
    public void Requests_fail_immediately_without_a_server()
    {
        var alone = new Copy(null, "Ann");
        Assert.Equal(Terms.NoServer, alone.Ask(alone.Account.SignIn));
        Assert.Equal(AccountState.SignedOut, alone.Account.State);
        Assert.Equal(Terms.NoServer, alone.Ask(() => alone.Friends.SendRequest("Ben")));
        // This request has no Terms to return, so a missing server shows as null.
        Assert.Null(alone.Ask(alone.Account.CodeForAnotherComputer));
    }

    [Fact]
    public void The_game_connects_as_soon_as_the_server_starts()
    {
        bool isThere = false;
        // The function reads isThere at each call, so the same game finds the server once the flag
        // changes. This works only if the game asks again after a failure.
        var ann = new Copy(null, "Ann", () => isThere ? Task.FromResult(Server.Address) : throw new ServiceException(null, "Not yet."));
        var wish = new RoomOptions("DeathMatch", new Dictionary<string, string>());
        Assert.Equal(Terms.NoServer, ann.Ask(() => Rooms(ann).QuickPlay(wish)).Problem);
        isThere = true;
        using var room = ann.Ask(() => Rooms(ann).QuickPlay(wish)).Link;
        Assert.NotNull(room);
    }

    /// <summary>Happens when the server's data was lost, or its address is used by another server.</summary>
    [Fact]
    public void A_changed_server_key_is_reported_and_the_new_address_works()
    {
        var wish = new RoomOptions("DeathMatch", new Dictionary<string, string>());
        // Host and port are right and only the key is changed, so the failure must be reported as
        // OtherServer and not as NoServer.
        var ann = new Copy(Server.Address with { Key = new('0', 64) }, "Ann");
        Assert.Equal(Terms.OtherServer, ann.Ask(() => Rooms(ann).QuickPlay(wish)).Problem);
        // The address as text includes the key, so entering it replaces the wrong one. Play
        // already runs in the game's world, so the service can be used directly.
        ann.Play(() => OnlineServices.Rooms.Region = new("typed", $"{Server.Address}"));
        using var room = ann.Ask(() => Rooms(ann).QuickPlay(wish)).Link;
        Assert.NotNull(room);
    }
}
