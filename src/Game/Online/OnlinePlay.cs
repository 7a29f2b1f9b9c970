using Game.Match;
using Game.Services;
using Network;

namespace Game.Online;

/// <summary>From the menu into a room beyond this network. Each answers with the term of a sentence that says why it failed, or with none.</summary>
public static class OnlinePlay
{
    /// <summary>Into a battle of his mode that is already played, or that begins at once, with bots until others come.</summary>
    public static Task<string> Quick()
    {
        var settings = GameManager.Settings;
        settings.RoundTime = Core.UpdateChecker.QuickPlayRoundTime;
        settings.KorridName = ArenaOf(Core.UpdateChecker.QuickPlayMapSequence) ?? settings.KorridName;
        return Enter(Outside.Rooms.QuickPlay(Wish() with { Places = Core.UpdateChecker.QuickPlayMaxPlayers }));
    }

    /// <summary>With the mode and the settings that are chosen.</summary>
    public static Task<string> Open(bool forFriends) => Enter(Outside.Rooms.Open(Wish() with { IsForFriends = forFriends }));

    public static Task<string> Join(string room) => Enter(Outside.Rooms.Join(room));

    /// <summary>For friends who have agreed on a name: the first one opens the room.</summary>
    public static Task<string> JoinOrOpen(string room) => Enter(Outside.Rooms.JoinOrOpen(room, Wish()));

    static RoomWish Wish()
    {
        var (mode, settings) = (GameModeManager.Instance!.GameMode.ToString(), GameManager.Settings);
        return new(mode, new Dictionary<string, string>
        {
            [RoomKeys.Arena] = settings.KorridName, [RoomKeys.Settings] = settings.SerializeGameStartData(),
        });
    }

    /// <summary>One of the numbers, each as likely as it is often there.</summary>
    static string? ArenaOf(string sequence)
    {
        string[] numbers = sequence.Split(',');
        string drawn = numbers[Engine.World.Current.Random.Next(numbers.Length)];
        return int.TryParse(drawn, out int number) && number >= 1 && number <= ArenaPlan.Names.Length ? ArenaPlan.Names[number - 1] : null;
    }

    static async Task<string> Enter(Task<RoomAnswer> asked)
    {
        var answer = await asked;
        if (answer.Link is { } link) LobbyManager.Join(link);
        return answer.Problem;
    }
}
