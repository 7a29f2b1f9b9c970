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

    /// <summary>Without typing: this computer has a key of its own.</summary>
    Task<string> SignIn();

    /// <summary>What has changed is sent before; when that fails, he stays signed in.</summary>
    Task<string> SignOut();

    /// <summary>Short, to be typed there within some minutes; null when there is none to be had.</summary>
    Task<string?> CodeForAnotherComputer();
    Task<string> UseCode(string code);

    /// <summary>The account and all that is kept of it elsewhere.</summary>
    Task<string> Delete();
}
