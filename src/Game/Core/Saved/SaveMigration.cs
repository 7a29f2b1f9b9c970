using Engine;
using Engine.Storage;
using Game.Core.Tables;
using Network.Service;

namespace Game.Core.Saved;

/// <summary>Migrates saved data from before player profiles existed.</summary>
static class SaveMigration
{
    const string OldCopies = "synced", OldKey = "computerKey";

    /// <summary>Placeholder address. Earlier versions stored an account's database, but not the server's address.</summary>
    const string Unknown = "?";

    static Preferences Preferences => World.Current.Storage.Preferences;

    /// <summary>Preference key: 1 if the player was signed in at that address, 0 if they had signed out.</summary>
    public static string SignedInKey(string address) => $"signedIn {address}";

    /// <summary>The single key that earlier versions used for all accounts of a device, or empty.</summary>
    public static string DeviceKey => Preferences.Text(OldKey);

    /// <summary>Creates profiles from the old record. Does nothing if there are any, or no record.</summary>
    public static void Convert(DataManager manager, Store store)
    {
        var players = manager.Players;
        if (players.HasProfiles || !store.TryLoad<GameData>(DataManager.RecordKey, out var data)) return;
        store.Save(DataManager.DeviceKey, manager.Device);        // still part of the old record
        PayLevels(data, store);
        var copies = store.TryLoad<RecordMigration.Copies>(OldCopies, out var kept) ? kept.ByHome : [];
        var converted = players.Active;
        bool isFirst = true;
        foreach (var (database, copy) in copies.OrderBy(static c => c.Value.Player, StringComparer.Ordinal))
        {
            var account = new ServerAccount
                { Address = Unknown, Database = database, Player = copy.Player, Key = DeviceKey, IsSignedIn = true, IsLinked = true };
            if (RecordMigration.Descends(data, copy))
            {
                if (isFirst) RecordMigration.Add(converted.Progress, copy.Player, copy.Values, copy.Revision);
                else RecordMigration.Include(converted.Progress, copy);
                isFirst = false;
                converted.Accounts.Add(account);
                continue;
            }
            var lost = new Progress();
            RecordMigration.Add(lost, copy.Player, copy.Values, copy.Revision);
            var other = players.Add(lost.Entries);
            other.Accounts.Add(account);
            players.Save(other);
        }
        if (Preferences.Has("loginReward")) RecordMigration.MarkWelcomed(converted.Progress);
        RecordProgress.Capture(data, converted.Progress, converted.Device);
        store.Save(DataManager.RecordKey, data);
        players.Save(converted);
        store.Delete(OldCopies);
    }

    /// <summary>
    /// Adds what earlier versions didn't store with an account: its server's key, and the address if the database is known. Call it for
    /// each server that responds.
    /// </summary>
    public static void FindAccounts(LocalPlayers players, string database, string address)
    {
        bool wasSignedIn = Preferences.Int(SignedInKey(address)) == 1;
        if (wasSignedIn) Preferences.Set(SignedInKey(address), 0);
        foreach (var owner in players.All)
            foreach (var account in owner.Accounts)
            {
                if (account.ServerKey == "") account.ServerKey = Preferences.Text(ServerAccounts.KeyPreference(account.Address));
                if (account.Address != Unknown || account.Database != database) continue;
                (account.Address, account.IsSignedIn) = (address, wasSignedIn);
                players.Save(owner);
            }
    }

    /// <summary>Pays outstanding level rewards, which earlier versions stored as a count.</summary>
    static void PayLevels(GameData data, Store store)
    {
        int unpaid = store.TryLoad<RecordMigration.Record>(DataManager.RecordKey, out var old) ? old.UnpaidLevels : 0;
        data.PaidLevel = data.Level;
        var sum = new Reward();
        for (int level = Math.Max(1, data.Level - unpaid); level < data.Level; level++) sum += LevelTable.Instance.GetLevelRewards(level);
        if (sum == default) return;
        (data.Cash, data.Gold, data.Diamond) = (data.Cash + sum.Cash, data.Gold + sum.Gold, data.Diamond + sum.Diamond);
        data.Pending2XClaims.Add(new(TwoXClaimType.LevelUpgrade, data.Level - 1, sum.Cash, sum.Gold, sum.Diamond, 0));
    }
}
