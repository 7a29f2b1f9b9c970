using Game.Core.Saved;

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
}
