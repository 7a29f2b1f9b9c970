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
    public static Task<string> Quick()
    {
        var (settings, kind) = (MatchSettings.Current, GameValues.MatchKind);
        GameValues.MatchKind = MatchKind.Online;                  // the player's own values don't apply to others
        settings.RoundSeconds = GameValues.QuickPlayRoundTime * 60;
        (settings.ArenaName, settings.BotCount, settings.AutoFire) = (NextArena(except: ""), MatchLimits.MaxBots, true);
        GameValues.MatchKind = kind;
        var options = CreateOptions(changesArena: true) with { Places = GameValues.QuickPlayMaxPlayers };
        return Quick(options, attempts: 5);
    }

    /// <summary>Asks the server again until a round runs. If nobody has run the last match, the next one is the player's own.</summary>
    static async Task<string> Quick(RoomOptions options, int attempts)
    {
        var (room, problem) = await Enter(OnlineServices.Rooms.QuickPlay(options));
        if (attempts > 1) room?.SearchAgain = async reason =>
        {
            int left = reason == CloseReason.NoResponse ? 1 : attempts - 1; // a blocked port stays blocked
            bool hasFailed = reason == CloseReason.VersionMismatch
                || await Quick(options with { IsNew = reason is null }, left) != "";
            if (hasFailed) RoomMembership.ReportEnd(reason ?? CloseReason.ConnectionLost);
        };
        return problem;
    }

    /// <summary>Opens a room with the selected mode and settings.</summary>
    public static async Task<string> Open(bool forFriends) =>
        (await Enter(OnlineServices.Rooms.Create(CreateOptions(forFriends: forFriends)))).Problem;

    /// <summary>Joins a friend's room. This also accepts invitations to it.</summary>
    public static async Task<string> Join(string room)
    {
        foreach (var message in OnlineServices.Friends.Inbox)
            if (message.Type == InboxMessageType.RoomInvitation && message.Room == room)
                _ = OnlineServices.Friends.Answer(message, accept: true);
        return (await Enter(OnlineServices.Rooms.Join(room))).Problem;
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

    /// <summary>The last request for a room, or null if the player has chosen something else since.</summary>
    static readonly PerWorld<Task?> wanted = new();

    /// <summary>Ignores the answer to the last request, even if it is an error.</summary>
    internal static void Cancel() => wanted.Value = null;

    /// <summary>Joins the room that the server returns, unless the player has chosen something else in the meantime.</summary>
    static async Task<(RoomMembership? Room, string Problem)> Enter(Task<JoinResult> request)
    {
        wanted.Value = request;
        var (link, problem) = await request;
        if (wanted.Value == request) return (link is null ? null : RoomMembership.Join(link), problem);
        link?.Dispose();
        return (null, Terms.Done);
    }
}
