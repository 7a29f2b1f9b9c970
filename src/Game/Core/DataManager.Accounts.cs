using Game.Core.Saved;
using Network.Service;

namespace Game.Core;

/// <summary>Links player profiles with server accounts. The caller sends the requests.</summary>
public sealed partial class DataManager
{
    /// <summary>All accounts on a server of this device's players, those of the active player first.</summary>
    public IEnumerable<(PlayerProfile Owner, ServerAccount Account)> AccountsOn(string place) =>
        from owner in Others.Prepend(Profile) from account in owner.Accounts
            where account.Place == place && account.Player != "" select (owner, account);

    /// <summary>Adds an account to the active player. Save it to disk before using its key.</summary>
    public ServerAccount AddAccount(string place, string key)
    {
        var account = new ServerAccount { Place = place, Key = key };
        Profile.Accounts.Add(account);
        SaveProfile(Profile);
        return account;
    }

    /// <summary>Removes an account that doesn't exist on the server. The player keeps their progress.</summary>
    public void RemoveAccount(ServerAccount account)
    {
        foreach (var owner in Others.Prepend(Profile)) if (owner.Accounts.Remove(account)) SaveProfile(owner);
    }

    /// <summary>Records the player's consent to merge progress from this server.</summary>
    public void Link(ServerAccount account)
    {
        account.IsLinked = true;
        SaveProfile(Profile);
    }

    /// <summary>
    /// Signs in to an account whose key the server has accepted. Its player becomes active; a different active player is set aside.
    /// </summary>
    /// <param name="theirs">All progress stored on the server for the account.</param>
    public void SignIn(PlayerProfile owner, ServerAccount account, string player, long number,
        IReadOnlyDictionary<string, ProgressEntry> theirs)
    {
        bool isJoining = account.Player == "" && theirs.Count > 0;
        (account.Player, account.Number) = (player, number);
        if (isJoining)
        {
            // The account has progress from another device. It belongs to an existing player here, or to a new one.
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
    /// Sets the active player aside. Continues with a player without an account, whose progress would otherwise be unreachable, or with a
    /// new one.
    /// </summary>
    public void SignOut(ServerAccount account)
    {
        account.IsSignedIn = false;
        SaveProfile(Profile);
        if (Others.FirstOrDefault(static p => !p.HasAccount) is { } guest) Activate(guest); else StartNewPlayer();
    }
}
