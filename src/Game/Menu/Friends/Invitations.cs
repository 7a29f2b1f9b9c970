using Engine;
using Game.Economy;
using Game.Services;

namespace Game.Menu;

/// <summary>Sends friend requests and pays a reward for each invited player, once.</summary>
static class Invitations
{
    public const int GetCashValue = 5;
    const string Kept = "invitedFriends";
    const char Apart = '\n';

    /// <summary>Sends a friend request. Returns the text key of the result.</summary>
    public static async Task<string> Send(string name)
    {
        string problem = await OnlineServices.Friends.SendRequest(name);
        var kept = World.Current.Storage.Preferences;
        string[] invited = kept.Text(Kept).Split(Apart, StringSplitOptions.RemoveEmptyEntries);
        if (problem != Terms.Done || invited.Contains(name, StringComparer.OrdinalIgnoreCase)) return problem;
        kept.Set(Kept, string.Join(Apart, [.. invited, name]));
        new Gift { Money = new(0, GetCashValue, 0, 0) }.Give();
        return problem;
    }
}
