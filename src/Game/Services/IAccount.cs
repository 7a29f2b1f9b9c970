namespace Game.Services;

public enum AccountState { NotAvailable, SignedOut, Busy, SignedIn }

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

    /// <summary>Without typing: this computer has a key of its own.</summary>
    Task<string> SignIn();

    /// <summary>Who else vouches for players here; empty when nobody does.</summary>
    string Provider { get; }

    /// <summary>With his account there, in the system's browser.</summary>
    Task<string> SignInWithProvider();

    /// <summary>What has changed is sent before; when that fails, he stays signed in.</summary>
    Task<string> SignOut();

    /// <summary>Short, to be typed there within some minutes; null when there is none to be had.</summary>
    Task<string?> CodeForAnotherComputer();

    /// <summary>The record of that player takes the place of this computer's.</summary>
    Task<string> UseCode(string code);

    /// <summary>The account and all that is kept of it elsewhere. What is on this computer stays.</summary>
    Task<string> Delete();
}
