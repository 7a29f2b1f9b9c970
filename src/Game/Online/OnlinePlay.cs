using System.Globalization;
using Engine;
using Game.Core;
using Game.Modes;
using Game.Services;
using Network;
using Network.Service;

namespace Game.Online;

/// <summary>Joins online rooms from the menu. Each method returns the term of an error message, or an empty string.</summary>
public static class OnlinePlay
{
    /// <summary>
    /// Joins a running match of the selected mode, else a public lobby, else starts a new match with bots until others join.
    /// </summary>
    /// <param name="stillWanted">Called when a room is found. False cancels, for example if the player has gone back.</param>
    public static Task<string> Quick(Func<bool>? stillWanted = null)
    {
        var (settings, kind) = (MatchSettings.Current, GameValues.MatchKind);
        GameValues.MatchKind = MatchKind.Online;                  // the player's own values don't apply to others
        settings.RoundSeconds = GameValues.QuickPlayRoundTime * 60;
        (settings.ArenaName, settings.BotCount, settings.AutoFire) = (NextArena(except: ""), MatchLimits.MaxBots, true);
        GameValues.MatchKind = kind;
        var options = CreateOptions(changesArena: true) with { Places = GameValues.QuickPlayMaxPlayers };
        return Quick(options, stillWanted, attempts: 5);
    }

    /// <summary>Asks the server again until a round runs. If nobody has run the last match, the next one is the player's own.</summary>
    /// <param name="scene">The search is cancelled if the player leaves this scene.</param>
    static async Task<string> Quick(RoomOptions options, Func<bool>? stillWanted, int attempts, string? scene = null)
    {
        bool IsWantedIn(string? place) => stillWanted?.Invoke() != false && (place is null || World.Current.ActiveScene == place);
        var (room, problem) = await Enter(OnlineServices.Rooms.QuickPlay(options), () => IsWantedIn(scene));
        if (attempts > 1) room?.SearchAgain = async reason =>
        {
            string current = World.Current.ActiveScene;
            int left = reason == CloseReason.NoResponse ? 1 : attempts - 1; // a blocked port stays blocked
            bool hasFailed = reason == CloseReason.VersionMismatch
                || await Quick(options with { IsNew = reason is null }, stillWanted, left, current) != "";
            if (hasFailed && IsWantedIn(current)) RoomMembership.ReportEnd(reason ?? CloseReason.ConnectionLost);
        };
        return problem;
    }

    /// <summary>Opens a room with the selected mode and settings.</summary>
    public static async Task<string> Open(bool forFriends, Func<bool>? stillWanted = null) =>
        (await Enter(OnlineServices.Rooms.Create(CreateOptions(forFriends: forFriends)), stillWanted)).Problem;

    /// <summary>Joins a friend's room. This also accepts invitations to it.</summary>
    public static async Task<string> Join(string room, Func<bool>? stillWanted = null)
    {
        foreach (var message in OnlineServices.Friends.Inbox)
            if (message.Type == InboxMessageType.RoomInvitation && message.Room == room)
                _ = OnlineServices.Friends.Answer(message, accept: true);
        return (await Enter(OnlineServices.Rooms.Join(room), stillWanted)).Problem;
    }

    /// <summary>Joins the room with this name, or opens it. For friends who have agreed on a name.</summary>
    public static async Task<string> JoinOrOpen(string room) =>
        (await Enter(OnlineServices.Rooms.JoinOrCreate(room, CreateOptions()))).Problem;

    static RoomOptions CreateOptions(bool changesArena = false, bool forFriends = false)
    {
        var (mode, settings) = (MatchSettings.Current.Mode.Id, MatchSettings.Current);
        return new(mode, new Dictionary<string, string>
        {
            [RoomKeys.Arena] = settings.ArenaName, [RoomKeys.Settings] = settings.ToJson(),
            [RoomKeys.RoundTime] = settings.RoundSeconds.ToString(CultureInfo.InvariantCulture),
            [RoomKeys.ForFriends] = forFriends ? "1" : "",
            [RoomKeys.RoundsHere] = changesArena ? "1" : "",
        }) { IsForFriends = forFriends };
    }

    /// <summary>Random next arena for quick play, weighted by the sequence, but never the current one.</summary>
    internal static string NextArena(string except)
    {
        var all = GameValues.QuickPlayArenas.Split(',').Select(static text => int.TryParse(text, out int number) ? number : 0)
            .Where(static number => number >= 1 && number <= ArenaPlan.Names.Length)
            .Select(static number => ArenaPlan.Names[number - 1]).ToList();
        if (all.Count == 0) all = [.. ArenaPlan.Names];
        var others = all.Where(name => name != except).ToList();
        return others.Count > 0 ? others[World.Current.Random.Next(others.Count)] : all[0];
    }

    /// <summary>
    /// Joins the room that the server returns. The room is null if there is none, or if the player has cancelled the request or joined
    /// another room in the meantime.
    /// </summary>
    static async Task<(RoomMembership? Room, string Problem)> Enter(Task<JoinResult> request, Func<bool>? stillWanted = null)
    {
        var previous = RoomMembership.Instance;
        var (link, problem) = await request;
        bool isWanted = stillWanted?.Invoke() != false && (RoomMembership.Instance is not { } current || current == previous);
        if (link is not null && isWanted) return (RoomMembership.Join(link), problem);
        link?.Dispose();
        return (null, problem);
    }
}
