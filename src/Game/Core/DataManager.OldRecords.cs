using Game.Core.Saved;
using Game.Core.Tables;
using Network.Service;

namespace Game.Core;

/// <summary>Migrates saved data from before player profiles existed.</summary>
public sealed partial class DataManager
{
    const string OldCopies = "synced", OldKey = "computerKey";

    /// <summary>Placeholder address. Earlier versions stored an account's database, but not the server's address.</summary>
    const string Unknown = "?";

    /// <summary>Old preference key: 1 if the player was signed in at that address, 0 if they had signed out.</summary>
    public static string OldMember(string place) => $"signedIn {place}";

    /// <summary>The single key that earlier versions used for all accounts of a device, or empty.</summary>
    public static string OldDeviceKey => Engine.World.Current.Storage.Preferences.Text(OldKey);

    void ConvertOldRecord()
    {
        if (preferences.Exists(ProfileKey) || !preferences.TryLoad<GameData>(Record, out var data)) return;
        preferences.Save(DeviceKey, Device);                       // still part of the old record
        PayOldLevels(data);
        var copies = preferences.TryLoad<OldRecords.Copies>(OldCopies, out var kept) ? kept.ByHome : [];
        var converted = LoadProfile("");
        bool isFirst = true;
        foreach (var (home, copy) in copies.OrderBy(static c => c.Value.Player, StringComparer.Ordinal))
        {
            var account = new ServerAccount
                { Place = Unknown, Home = home, Player = copy.Player, Key = OldDeviceKey, IsSignedIn = true, IsLinked = true };
            if (OldRecords.Descends(data, copy))
            {
                if (isFirst) OldRecords.Add(converted.Progress, copy.Player, copy.Values, copy.Revision);
                else OldRecords.Include(converted.Progress, copy);
                isFirst = false;
                converted.Accounts.Add(account);
                continue;
            }
            var lost = new Progress();
            OldRecords.Add(lost, copy.Player, copy.Values, copy.Revision);
            Add(lost.Entries).Accounts.Add(account);
            SaveProfile(Others[^1]);
        }
        if (World.Storage.Preferences.Has("loginReward")) OldRecords.MarkWelcomed(converted.Progress);
        RecordProgress.Capture(data, converted.Progress, converted.Device);
        preferences.Save(Record, data);
        SaveProfile(converted);
        preferences.Delete(OldCopies);
        profile = converted;
    }

    /// <summary>Assigns a server to migrated accounts with a known database. Call it for each server that responds.</summary>
    public void FindOldAccount(string home, string place)
    {
        var preferences = World.Storage.Preferences;
        bool wasSignedIn = preferences.Int(OldMember(place)) == 1;
        if (wasSignedIn) preferences.Set(OldMember(place), 0);
        foreach (var owner in Others.Prepend(Profile))
            foreach (var account in owner.Accounts)
            {
                if (account.Place != Unknown || account.Home != home) continue;
                (account.Place, account.IsSignedIn) = (place, wasSignedIn);
                SaveProfile(owner);
            }
    }

    /// <summary>Pays outstanding level rewards, which earlier versions stored as a count.</summary>
    void PayOldLevels(GameData data)
    {
        int unpaid = preferences.TryLoad<OldRecords.Record>(Record, out var old) ? old.UnpaidLevels : 0;
        data.PaidLevel = data.Level;
        var sum = new Reward();
        for (int level = Math.Max(1, data.Level - unpaid); level < data.Level; level++)
        {
            var (cash, gold, diamonds) = LevelTable.Instance.GetLevelRewards(level);
            sum += new Reward(0, cash, gold, diamonds);
        }
        if (sum == default) return;
        (data.Cash, data.Gold, data.Diamond) = (data.Cash + sum.Cash, data.Gold + sum.Gold, data.Diamond + sum.Diamond);
        data.Pending2XClaims.Add(new(TwoXClaimType.LevelUpgrade, data.Level - 1, sum.Cash, sum.Gold, sum.Diamond, 0));
    }
}
