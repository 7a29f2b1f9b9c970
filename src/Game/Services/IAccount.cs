using Engine;
using Game.Core.Saved;

namespace Game.Services;

/// <summary>What the player can do online, or why they can't.</summary>
public enum OnlineState
{
    /// <summary>No server is selected except the one on this computer, which other players can't reach.</summary>
    NoServer,
    Connecting, Unreachable, SignedOut, SignedIn,
}

/// <summary>Account of a local player, with its number on the server.</summary>
public readonly record struct KnownAccount(long Number, PlayerSummary Player);

/// <summary>The player's online account. Requests return <see cref="Terms.Done"/> or the term of an error message.</summary>
public interface IAccount : INotifyChanged
{
    /// <summary>What the player can do online with others.</summary>
    OnlineState State { get; }

    /// <summary>
    /// Whether the player is signed in to the selected server. That can also be the one on this computer, where each person who uses it has
    /// an account. Never <see cref="OnlineState.NoServer"/>.
    /// </summary>
    OnlineState SignInState { get; }

    /// <summary>Term of a message that explains why the server is unreachable and what to do.</summary>
    string Problem { get; }

    /// <summary>Number by which others can find the player, even if several have the same name. 0 unless signed in.</summary>
    long Number { get; }

    /// <summary>True if the server has confirmed all progress.</summary>
    bool IsSavedOnline { get; }

    /// <summary>True if the server has progress that needs the player's consent to be merged.</summary>
    bool HasUnmergedProgress { get; }
    void MergeProgress();

    /// <summary>All accounts of this device's players on the selected server, the last used one first.</summary>
    IReadOnlyList<KnownAccount> KnownAccounts { get; }

    /// <summary>
    /// Signs in without a password, using the first of <see cref="KnownAccounts"/> or a new account. Its player becomes active.
    /// </summary>
    Task<string> SignIn();

    /// <summary>Signs in with one of <see cref="KnownAccounts"/>.</summary>
    Task<string> SignInAs(long number);

    /// <summary>
    /// Signs in with the active player's own account, or a new one. <see cref="SignIn"/> prefers the last used account, which can belong to
    /// another person on this computer.
    /// </summary>
    Task<string> SignInAsActivePlayer();

    /// <summary>
    /// Returns true once after the server has lost the player's account, for example because it was restored from an older backup. Signing
    /// in again creates a new account, so offer a code from another device first: it leads back to the old one.
    /// </summary>
    bool ReportLoss();

    /// <summary>Name of the external identity provider, or empty if there is none or the player is already linked to it.</summary>
    string Provider { get; }

    /// <summary>
    /// Signs in with the identity provider in the system's browser. If the player is signed in, it is linked to the current account.
    /// </summary>
    Task<string> SignInWithProvider();

    /// <summary>Signs out: sets the player aside unchanged until the next sign-in, and starts a new one.</summary>
    Task<string> SignOut();

    /// <summary>Short-lived code to sign in on another computer, or null if there is none.</summary>
    Task<string?> CodeForAnotherComputer();

    /// <summary>Signs in with a code from another device. An existing player here is set aside and can be merged.</summary>
    Task<string> UseCode(string code);

    /// <summary>Deletes the account and all its data on the server. Local progress stays.</summary>
    Task<string> Delete();
}
