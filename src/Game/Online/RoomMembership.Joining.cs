using System.Globalization;
using System.Net;
using Engine;
using Game.Core;
using Game.Core.Messages;
using Game.Modes;
using Network;
using Network.Discovery;

namespace Game.Online;

/// <summary>Hosts and joins rooms, and describes player and room to others.</summary>
public sealed partial class RoomMembership
{
    /// <summary>Hosts a LAN game with the selected mode and settings. Throws an IOException if the port can't be opened.</summary>
    /// <param name="at">Address and port to listen on. The default port is known, so that firewalls can allow it.</param>
    public static RoomMembership Host(IPEndPoint? at = null)
    {
        var hooks = new LanRoomHooks();
        RoomServer server;
        try { server = new(at?.Address ?? IPAddress.Any, at?.Port ?? BroadcastData.GamePort, hooks); }
        catch (IOException) when (at is null) { server = new(IPAddress.Any, 0, hooks); } // another game on this computer hosts
        at ??= new(IPAddress.Any, 0);
        var own = new IPEndPoint(at.Address.Equals(IPAddress.Any) ? IPAddress.Loopback : at.Address, server.Port);
        var membership = Join(own, hooks.Ticket);
        (membership.server, membership.Address) = (server, own);
        return membership;
    }

    /// <summary>Joins a LAN game.</summary>
    public static RoomMembership Join(IPEndPoint address, byte[]? ticket = null) => Join(LinkTo(address, ticket), isLocal: true);

    public static RoomClient LinkTo(IPEndPoint address, byte[]? ticket = null) => new([address], new(OnlyRoom, Protocol.Number, ticket));

    /// <summary>Joins a room through an existing link.</summary>
    public static RoomMembership Join(IRoomLink link, bool isLocal = false)
    {
        LeaveOrCancel();
        GameValues.MatchKind = isLocal ? MatchKind.Lan : MatchKind.Online;
        LastEnding = null;
        var roomObject = new SceneObject("room") { Persistent = true };
        var membership = roomObject.Attach(new RoomMembership(roomObject.Attach(new Connection(link))) { IsLocal = isLocal });
        World.Current.Add(roomObject);
        opened.Value?.Invoke();
        return membership;
    }

    /// <summary>Raised when joining a room starts.</summary>
    public static event Action? Opened { add => opened.Value += value; remove => opened.Value -= value; }
    static readonly PerWorld<Action?> opened = new();

    void SendProfile()
    {
        var (link, record) = (connection.Link, DataManager.Instance!);
        var me = Room.Find(Room.Me)!;
        if (me[MemberKeys.Name] == "") link.SetMemberProperty(MemberKeys.Name, Texts.PlainName(record.GameData.PlayerName));
        link.SetMemberProperty(MemberKeys.Look, record.GameData.EquippedOutfit.ToString());
        link.SetMemberProperty(MemberKeys.Level, record.GameData.Level.ToString(CultureInfo.InvariantCulture));
        if (server is null) return;
        link.SetRoomProperty(RoomKeys.Name, Texts.PlainName(record.GameData.PlayerName));
        link.SetRoomProperty(RoomKeys.Mode, MatchSettings.Current.Mode.Id);
        link.SetRoomProperty(RoomKeys.Arena, MatchSettings.Current.ArenaName);
        link.SetRoomProperty(RoomKeys.RoundTime, MatchSettings.Current.RoundSeconds.ToString(CultureInfo.InvariantCulture));
        link.SetRoomProperty(RoomKeys.Settings, MatchSettings.Current.ToJson());
    }

    /// <summary>Updates the announcement on the local network.</summary>
    void Advertise()
    {
        int present = Room.Members.Count;
        var data = new BroadcastData(Room[RoomKeys.Name], Room.Places, Room[RoomKeys.Mode], Room[RoomKeys.Arena],
            Room.Places - present, present);
        if (Room[RoomKeys.Settings] == "") return;
        if (sender is null) sender = new(server!.Port, data, server.IsLocalOnly); else sender.Update(data);
    }
}
