using Network.Service;

namespace Game.Services.Server;

/// <summary>Signing out, and deleting the account.</summary>
public sealed partial class ServiceConnection
{
    public async Task<string> SignOut()
    {
        if (Account is not { IsSignedIn: true } account) return Terms.Done;
        if (Session == OnlineState.SignedIn) await Sync.SyncNow(); // anything not sent now is sent after the next sign-in
        if (Account != account) return Terms.Done;
        Disconnect();
        Data.Accounts.SignOut(account);
        Changed?.Invoke();
        return Terms.Done;
    }

    public async Task<string> Delete()
    {
        isDeleting = true;                                        // the event stream ends first and must not close the connection
        try { await Request("DELETE", "/me"); }
        catch (ServiceException) { return Terms.Later; }
        finally { isDeleting = false; }
        RemoveAccount();
        return Terms.Done;
    }

    string LossKey => $"lostAccount {Server.Authority}";

    /// <inheritdoc/>
    public bool ReportLoss()
    {
        bool isLost = World.Storage.Preferences.Int(LossKey) == 1;
        if (isLost) World.Storage.Preferences.Set(LossKey, 0);
        return isLost;
    }

    /// <summary>Removes an account that the server refuses. It was deleted on another device, or is missing in a restored backup.</summary>
    void LoseAccount()
    {
        RemoveAccount();
        if (State != OnlineState.NoServer) World.Storage.Preferences.Set(LossKey, 1);
    }

    /// <summary>Removes an account that no longer exists. Local progress stays.</summary>
    void RemoveAccount()
    {
        if (Account is { } account) Data.Accounts.Remove(account);
        Disconnect();
    }

    /// <summary>Closes the connection.</summary>
    void Disconnect()
    {
        Sync.Stop();
        Server.Close();
        Session = OnlineState.SignedOut;
        News?.Invoke(new([], [], 0));
    }
}
