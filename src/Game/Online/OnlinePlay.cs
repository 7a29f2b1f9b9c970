using System.Globalization;
using Engine;
using Game.Campaign;
using Game.Core;
using Game.Match;
using Game.Services;
using Network;

namespace Game.Online;

/// <summary>
/// From the menu into a room beyond this network. Each answers with the term of a sentence that says why it failed, or with none.
/// </summary>
public static class OnlinePlay
{
    /// <summary>
    /// Joins a match of the chosen mode, or a public lobby if there is none, or else starts a new match with bots until others come.
    /// </summary>
    /// <param name="stillWanted">Asked when a room was found: the player may have gone back in the meantime.</param>
    public static Task<string> Quick(Func<bool>? stillWanted = null)
    {
        const int tries = 5;
        var settings = GameManager.Settings;
        settings.RoundTime = UpdateChecker.QuickPlayRoundTime;
        (settings.KorridName, settings.NoOfBots) = (NextArena(besides: ""), PlayerSpawner.Bots);
        var wish = Wish(DataManager.ContinuousRoundsInQuickPlay) with { Places = UpdateChecker.QuickPlayMaxPlayers };
        return Quick(wish, stillWanted, tries);
    }

    /// <summary>No place is reserved, so the room may be full when this client gets there. Then the server finds another one.</summary>
    static async Task<string> Quick(RoomWish wish, Func<bool>? stillWanted, int tries)
    {
        string problem = await Enter(Outside.Rooms.QuickPlay(wish), stillWanted);
        if (problem == "" && tries > 1) LobbyManager.Instance?.WhenFull = async () =>
        {
            if (await Quick(wish, stillWanted, tries - 1) != "") LobbyManager.End(Ending.RoomFull);
        };
        return problem;
    }

    /// <summary>With the mode and the settings that are chosen.</summary>
    public static Task<string> Open(bool forFriends, Func<bool>? stillWanted = null) =>
        Enter(Outside.Rooms.Open(Wish(forFriends: forFriends) with { IsForFriends = forFriends }), stillWanted);

    public static Task<string> Join(string room, Func<bool>? stillWanted = null) => Enter(Outside.Rooms.Join(room), stillWanted);

    /// <summary>For friends who have agreed on a name: the first one opens the room.</summary>
    public static Task<string> JoinOrOpen(string room) => Enter(Outside.Rooms.JoinOrOpen(room, Wish()));

    /// <param name="rounds">So many in one arena; 0 is as long as they like.</param>
    static RoomWish Wish(int rounds = 0, bool forFriends = false)
    {
        var (mode, settings) = (GameModeManager.Instance!.Mode.Id, GameManager.Settings);
        return new(mode, new Dictionary<string, string>
        {
            [RoomKeys.Arena] = settings.KorridName, [RoomKeys.Settings] = settings.SerializeGameStartData(),
            [RoomKeys.RoundTime] = settings.RoundSeconds.ToString(CultureInfo.InvariantCulture),
            [RoomKeys.ForFriends] = forFriends ? "1" : "",
            [RoomKeys.RoundsHere] = rounds > 0 ? rounds.ToString(CultureInfo.InvariantCulture) : "",
        });
    }

    /// <summary>One of those in the sequence for quick play, each as likely as it is often there, but not the same again.</summary>
    internal static string NextArena(string besides)
    {
        var all = UpdateChecker.QuickPlayMapSequence.Split(',').Select(static text => int.TryParse(text, out int number) ? number : 0)
            .Where(static number => number >= 1 && number <= ArenaPlan.Names.Length)
            .Select(static number => ArenaPlan.Names[number - 1]).ToList();
        var others = all.Where(name => name != besides).ToList();
        return others.Count > 0 ? others[World.Current.Random.Next(others.Count)] : all.Count > 0 ? all[0] : ArenaPlan.Names[0];
    }

    static async Task<string> Enter(Task<RoomAnswer> asked, Func<bool>? stillWanted = null)
    {
        var answer = await asked;
        if (stillWanted?.Invoke() == false) answer.Link?.Dispose();
        else if (answer.Link is { } link) LobbyManager.Join(link);
        return answer.Problem;
    }
}
