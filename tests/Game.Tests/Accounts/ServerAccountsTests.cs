using Game.Core.Saved;
using Network.Service;

namespace Tests;

/// <summary>Accounts of servers whose addresses change.</summary>
public sealed class ServerAccountsTests : RecordTest
{
    /// <summary>For example the servers of two friends, which both have the address 192.168.0.5 at home.</summary>
    [Fact]
    public void Servers_that_use_the_same_address_one_after_the_other_keep_their_accounts()
    {
        var data = Start();
        var players = data.Players;
        ServerAccount Connect(string address, string key, string database)
        {
            data.Accounts.Locate(address, key, database);
            var account = players.Active.AccountOn(address) ?? data.Accounts.Add(address, "");
            account.IsSignedIn = true;
            data.Accounts.Locate(address, key, database);
            return account;
        }

        var first = Connect("home:1", "key 1", "1");
        var second = Connect("home:1", "key 2", "2");
        Assert.NotSame(first, second);
        Assert.Same(first, Connect("public:1", "key 1", "1"));
        Assert.Same(second, Connect("home:1", "key 2", "2"));
        Assert.Same(second, Connect("home:1", "new key", "2"));   // its owner has replaced the key
        Assert.Same(first, Connect("home:1", "key 1", "1"));
        Assert.Equal(2, players.Active.Accounts.Count);
    }

    /// <summary>A server's list of accounts shows only the players who have one there. The others must be reachable, too.</summary>
    [Fact]
    public void Signing_out_continues_with_the_last_player_who_has_no_account_on_that_server()
    {
        var data = Start();
        var ann = data.Players.Active;
        PlayerProfile SignInAndOut(string address)
        {
            var account = data.Accounts.Add(address, "key");
            data.Accounts.SignIn(data.Players.Active, account, "player", 7, new Dictionary<string, ProgressEntry>());
            data.Accounts.SignOut(account);
            return data.Players.Active;
        }

        var bob = SignInAndOut("");
        Assert.NotSame(ann, bob);
        Assert.Same(ann, SignInAndOut("far:1"));
        var cleo = SignInAndOut("far:1");
        Assert.Equal([cleo, bob, ann], data.Players.All);
        Assert.Same(bob, SignInAndOut(""));
        Assert.Same(cleo, SignInAndOut("other:1"));
    }
}
