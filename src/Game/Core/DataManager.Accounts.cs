using Game.Core.Saved;
using Network.Service;

namespace Game.Core;

/// <summary>What happens to the players of this device when an account answers. Asking a server is up to the caller.</summary>
public sealed partial class DataManager
{
    /// <summary>All accounts that players of this device have on a server, those of the active player first.</summary>
    public IEnumerable<(PlayerProfile Owner, ServerAccount Account)> AccountsOn(string place) =>
        from owner in Others.Prepend(Profile) from account in owner.Accounts
            where account.Place == place && account.Player != "" select (owner, account);

    /// <summary>Adds an account to the active player. It has to be on the disk before its key is used.</summary>
    public ServerAccount AddAccount(string place, string key)
    {
        var account = new ServerAccount { Place = place, Key = key };
        Profile.Accounts.Add(account);
        SaveProfile(Profile);
        return account;
    }

    /// <summary>The account doesn't exist, or no longer. The player's progress stays.</summary>
    public void RemoveAccount(ServerAccount account)
    {
        foreach (var owner in Others.Prepend(Profile)) if (owner.Accounts.Remove(account)) SaveProfile(owner);
    }

    /// <summary>The player agrees that progress from this server is merged.</summary>
    public void Link(ServerAccount account)
    {
        account.IsLinked = true;
        SaveProfile(Profile);
    }

    /// <summary>
    /// The server knows the account's key. Its player becomes active, and the one who was active is set aside unless both are the same.
    /// </summary>
    /// <param name="theirs">All progress that the server has of the account.</param>
    public void SignIn(PlayerProfile owner, ServerAccount account, string player, long number,
        IReadOnlyDictionary<string, ProgressEntry> theirs)
    {
        bool isJoining = account.Player == "" && theirs.Count > 0;
        (account.Player, account.Number) = (player, number);
        if (isJoining)
        {
            // The account has progress from another device. It belongs to the same player here, or to a new one.
            var progress = new Progress { Entries = theirs.ToDictionary() };
            owner.Accounts.Remove(account);
            SaveProfile(owner);
            owner = Others.Prepend(Profile).FirstOrDefault(p => p.Progress.SharesHistory(progress)) ?? Add(theirs);
            owner.Accounts.RemoveAll(a => a.Place == account.Place && a.Player == player);
            owner.Accounts.Add(account);
            account.IsLinked = true;
        }
        Activate(owner, offersMerge: isJoining || !Profile.HasAccount);
        foreach (var other in Profile.Accounts) if (other.Place == account.Place) other.IsSignedIn = other == account;
        SaveProfile(Profile);
        if (account.IsLinked) MergeProgress(theirs);
    }

    /// <summary>
    /// Sets the active player aside and starts a new one, or goes on with one who has no account: nobody else could reach that
    /// progress.
    /// </summary>
    public void SignOut(ServerAccount account)
    {
        account.IsSignedIn = false;
        SaveProfile(Profile);
        if (Others.FirstOrDefault(static p => !p.HasAccount) is { } guest) Activate(guest); else StartNewPlayer();
    }
}
