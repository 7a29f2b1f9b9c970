using Game.Core;
using Game.Services;

namespace Game.Menu.Friends;

/// <summary>Sends friend requests and pays a reward for each invited player, once.</summary>
static class Invitations
{
    public const int RewardCash = 5;
    const string AskedKey = "askedPlayers";

    static IEnumerable<string> Asked => DataManager.Instance!.LoadData<string[]>(AskedKey) ?? [];

    /// <summary>True unless the player with this name or number has already been asked.</summary>
    public static bool IsRewarded(string name) => !Asked.Contains(name, StringComparer.OrdinalIgnoreCase);

    /// <summary>Sends a friend request. Returns the text key of the result.</summary>
    public static async Task<string> Send(string name)
    {
        var (problem, player) = await OnlineServices.Friends.SendRequest(name);
        if (problem != Terms.Done) return problem;
        DataManager.Instance!.Progress.Grant($"invite:{player}", new(0, RewardCash, 0, 0));
        DataManager.Instance.SaveData<string[]>([.. Asked.Union([name, $"{player}"])], AskedKey);
        DataManager.Instance.SaveGameData();
        return problem;
    }
}
