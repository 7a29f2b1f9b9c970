using Game.Core;

namespace Game.Services;

public enum AccountState { NotAvailable, SignedOut, Busy, SignedIn }

/// <summary>An account of a player of this device, by its number on the server.</summary>
public readonly record struct KnownAccount(long Number, PlayerCard Player);

/// <summary>
/// Who the player is beyond this computer. Each request answers with the term of a sentence that says why it failed, or with
/// <see cref="Terms.Done"/>.
/// </summary>
public interface IAccount
{
    AccountState State { get; }
    event Action? Changed;

    /// <summary>By which others find him, also when several have his name; 0 when he is not signed in.</summary>
    long Number { get; }

    /// <summary>The server has confirmed everything that the player has achieved. Never true of the server of this computer.</summary>
    bool IsSavedOnline { get; }

    /// <summary>No server is selected but that of this computer, which other devices can't reach.</summary>
    bool IsOnlyHere { get; }

    /// <summary>The server has progress of this account that is added only with the player's consent.</summary>
    bool HasMoreProgress { get; }
    void MergeMoreProgress();

    /// <summary>All accounts that players of this device have on the selected server.</summary>
    IReadOnlyList<KnownAccount> KnownAccounts { get; }

    /// <summary>
    /// Signs in without a password, with the first of <see cref="KnownAccounts"/> or else a new account. Its player becomes active.
    /// </summary>
    Task<string> SignIn();

    /// <summary>Signs in with one of <see cref="KnownAccounts"/>.</summary>
    Task<string> SignInAs(long number);

    /// <summary>Who else vouches for players here; empty when nobody does.</summary>
    string Provider { get; }

    /// <summary>
    /// Signs in with an account there, in the system's browser. A player who is signed in links it with the present account.
    /// </summary>
    Task<string> SignInWithProvider();

    /// <summary>Sets the player aside unchanged, until the next sign-in, and starts a new one.</summary>
    Task<string> SignOut();

    /// <summary>Short, to be typed there within some minutes; null when there is none to be had.</summary>
    Task<string?> CodeForAnotherComputer();

    /// <summary>Brings the player of another device here. If another one has played here, they are set aside and can be merged.</summary>
    Task<string> UseCode(string code);

    /// <summary>The account and all that is kept of it elsewhere. What is on this computer stays.</summary>
    Task<string> Delete();
}
