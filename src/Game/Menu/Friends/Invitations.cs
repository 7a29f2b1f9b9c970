using Game.Core;
using Game.Services;

namespace Game.Menu.Friends;

/// <summary>Sends friend requests and pays a reward for each invited player, once.</summary>
static class Invitations
{
    public const int RewardCash = 5;

    /// <summary>Sends a friend request. Returns the text key of the result.</summary>
    public static async Task<string> Send(string name)
    {
        var (problem, player) = await OnlineServices.Friends.SendRequest(name);
        if (problem != Terms.Done) return problem;
        DataManager.Instance!.Progress.Grant($"invite:{player}", new(0, RewardCash, 0, 0));
        DataManager.Instance.SaveGameData();
        return problem;
    }
}
