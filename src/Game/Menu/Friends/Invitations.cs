using Engine;
using Game.Economy;
using Game.Services;

namespace Game.Menu.Friends;

/// <summary>Sends friend requests and pays a reward for each invited player, once.</summary>
static class Invitations
{
    public const int RewardCash = 5;
    const string InvitedKey = "invitedFriends";
    const char Separator = '\n';

    /// <summary>Sends a friend request. Returns the text key of the result.</summary>
    public static async Task<string> Send(string name)
    {
        string problem = await OnlineServices.Friends.SendRequest(name);
        var preferences = World.Current.Storage.Preferences;
        string[] invited = preferences.Text(InvitedKey).Split(Separator, StringSplitOptions.RemoveEmptyEntries);
        if (problem != Terms.Done || invited.Contains(name, StringComparer.OrdinalIgnoreCase)) return problem;
        preferences.Set(InvitedKey, string.Join(Separator, [.. invited, name]));
        new Gift { Money = new(0, RewardCash, 0, 0) }.Give();
        return problem;
    }
}
