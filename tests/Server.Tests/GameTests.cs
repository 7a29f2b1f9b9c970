using Content;
using Engine;
using Game.Core;
using Game.Services;
using Game.Services.Server;
using Network.Service;

namespace Tests;

/// <summary>What the game's own screens ask for, with copies of the game that share a server.</summary>
public sealed class GameTests : ServerTest
{
    static GameTests() => GameContent.Offer();

    /// <summary>A copy of the game, as far as it talks to the server.</summary>
    sealed class Copy
    {
        public readonly World World = new();
        readonly IAccount account;
        readonly IFriends friends;
        readonly DataManager data;

        public Copy(ServerAddress? address, string name = "", Func<Task<ServerAddress>>? thisComputer = null)
        {
            using var visit = World.Enter();
            data = World.Add("data").Attach(new DataManager());
            ServiceLink.Begin(World, address, thisComputer ?? (static () => throw new ServiceException(null, "There is none.")));
            (account, friends) = (Outside.Account, Outside.Friends);
            if (name != "") data.Gamedata.PlayerName = name;
        }

        /// <summary>Something happens in the game.</summary>
        public void Play(Action what)
        {
            World.Post(what);
            World.Step(World.PhysicsStep);
        }

        public IAccount Account => account;
        public IFriends Friends => friends;
        public Game.Core.Saved.GameData Record => data.Gamedata;

        /// <summary>Asked within the game, as a press would.</summary>
        public T Ask<T>(Func<Task<T>> what, params Copy[] others)
        {
            Task<T>? answer = null;
            World.Post(() => answer = what());
            Until(() => answer?.IsCompleted == true, [this, .. others]);
            return answer!.Result;
        }

        public static void Until(Func<bool> reached, params Copy[] all)
        {
            for (var end = DateTime.UtcNow + Patience; !reached(); Thread.Sleep(2))
            {
                foreach (var copy in all) copy.World.Step(World.PhysicsStep);
                Assert.True(DateTime.UtcNow < end, "It never came to that.");
            }
        }
    }

    [Fact]
    public void Friends_find_each_other_by_name_and_a_gift_comes_into_the_record()
    {
        var (ann, ben) = (new Copy(Server.Address, "Ann"), new Copy(Server.Address, "Ben"));
        Assert.Equal((Terms.Done, Terms.Done), (ann.Ask(ann.Account.SignIn), ben.Ask(ben.Account.SignIn)));
        Assert.Equal(Terms.NobodyOfThatName, ann.Ask(() => ann.Friends.Ask("Bert")));
        Assert.Equal(Terms.Done, ann.Ask(() => ann.Friends.Ask("Ben")));
        Copy.Until(() => ben.Friends.Letters.Count == 1, ann, ben);
        Assert.Equal((LetterKind.FriendRequest, "Ann"), (ben.Friends.Letters[0].Kind, ben.Friends.Letters[0].FromName));
        ben.World.Post(() => ben.Friends.Answer(ben.Friends.Letters[0], true));
        Copy.Until(() => ann.Friends.All is [{ Name: "Ben", IsOnline: true }] && ben.Friends.All is [{ Name: "Ann" }], ann, ben);

        int had = ann.Record.Cash;
        Send(500, ann.Account.Number);
        Copy.Until(() => ann.Friends.Letters.Count == 1, ann);
        ann.Play(() => ann.Record.Cash += 7);                      // earned while it comes
        ann.World.Post(() => ann.Friends.Answer(ann.Friends.Letters[0], true));
        Copy.Until(() => ann.Record.Cash == had + 507, ann);
    }

    void Send(int cash, long to) => Give(to, "Thank you", cash, 0).Wait();

    [Fact]
    public void A_second_computer_finds_everything_and_who_signs_out_leaves_nothing_to_the_next()
    {
        var first = new Copy(Server.Address, "Ann");
        first.Play(() =>
        {
            (first.Record.Kills, first.Record.Gold) = (42, 900);
            first.Record.Unlockgun.Add(7);
        });
        Assert.Equal(Terms.Done, first.Ask(first.Account.SignIn));
        string code = first.Ask(first.Account.CodeForAnotherComputer)!;

        var second = new Copy(Server.Address, "Somebody");
        Assert.Equal(Terms.WrongCode, second.Ask(() => second.Account.UseCode("AAAA2222")));
        Assert.Equal(Terms.Done, second.Ask(() => second.Account.UseCode(code)));
        Assert.Equal(("Ann", 42, 900, first.Account.Number),
            (second.Record.PlayerName, second.Record.Kills, second.Record.Gold, second.Account.Number));
        Assert.True(second.Record.Unlockgun.Contains(7));

        second.Play(() => second.Record.Gold += 50);
        Assert.Equal(Terms.Done, second.Ask(second.Account.SignOut));
        Assert.Equal((0, AccountState.SignedOut), (second.Record.Kills, second.Account.State));
        Copy.Until(() => first.Record.Gold == 950, first);         // told at once, since he is there

        Assert.Equal(Terms.Done, first.Ask(first.Account.Delete));
        Assert.Equal((42, AccountState.SignedOut), (first.Record.Kills, first.Account.State));
        Assert.Equal(Terms.Done, second.Ask(second.Account.SignIn));
        Assert.Equal(0, second.Record.Kills);
    }

    [Fact]
    public async Task Who_plays_on_two_servers_has_his_record_on_both_and_loses_nothing()
    {
        string other = Path.Combine(Folder, "other");
        await using var second = await global::Server.GameServer.Start(new() { Port = 0, Data = other, IsLocal = true });
        var ann = new Copy(Server.Address, "Ann");
        void Go(ServerAddress to) => ann.Play(() => Rooms(ann).Region = new("", to.ToString()));
        Assert.Equal(Terms.Done, ann.Ask(ann.Account.SignIn));
        long number = ann.Account.Number;
        ann.Play(() => ann.Record.Gold += 40);                     // not told yet

        Go(second.Address);
        Assert.Equal(0, ann.Account.Number);
        Assert.Equal(Terms.Done, ann.Ask(ann.Account.SignIn));
        ann.Play(() => ann.Record.Gold += 2);
        Go(Server.Address);
        Copy.Until(() => ann.Account.State == AccountState.SignedIn, ann);
        Assert.Equal((number, 42), (ann.Account.Number, ann.Record.Gold));
    }

    static IRooms Rooms(Copy copy) { using (copy.World.Enter()) return Outside.Rooms; }

    [Fact]
    public void Without_a_server_everything_answers_at_once()
    {
        var alone = new Copy(null, "Ann");
        Assert.Equal(Terms.NoServer, alone.Ask(alone.Account.SignIn));
        Assert.Equal(AccountState.SignedOut, alone.Account.State);
        Assert.Equal(Terms.NoServer, alone.Ask(() => alone.Friends.Ask("Ben")));
        Assert.Null(alone.Ask(alone.Account.CodeForAnotherComputer));
    }

    [Fact]
    public void A_server_that_was_missing_is_found_as_soon_as_it_is_there()
    {
        bool isThere = false;
        var ann = new Copy(null, "Ann", () => isThere ? Task.FromResult(Server.Address) : throw new ServiceException(null, "Not yet."));
        var wish = new RoomWish("DeathMatch", new Dictionary<string, string>());
        Assert.Equal(Terms.NoServer, ann.Ask(() => Rooms(ann).QuickPlay(wish)).Problem);
        isThere = true;
        using var room = ann.Ask(() => Rooms(ann).QuickPlay(wish)).Link;
        Assert.NotNull(room);
    }
}
