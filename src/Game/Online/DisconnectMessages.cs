using Game.Core;
using Game.Services;
using Network;
using Network.Discovery;
using Network.Service;

namespace Game.Online;

/// <summary>Messages for players whose match has ended or who can't join.</summary>
public static class DisconnectMessages
{
    /// <summary>UDP ports that firewalls must allow for matches on the local network.</summary>
    public static string LocalPorts => $"{BroadcastData.Port}-{BroadcastData.GamePort}";

    /// <param name="isLocal">True for a match on the local network. Those always have eight places.</param>
    public static string MessageOf(CloseReason reason, bool isLocal) =>
        Texts.Of(TermOf(reason, isLocal), new(Static: isLocal ? LocalPorts : $"{ServerPort}"));

    static int ServerPort => ServerAddress.Read(OnlineServices.Rooms.Region?.Address ?? "")?.Port ?? Limits.Port;

    static string TermOf(CloseReason reason, bool isLocal) => reason switch
    {
        CloseReason.NoResponse when isLocal =>
            "The host doesn't answer. Allow the game in the firewall of both computers (UDP ports {[STATIC]}) and try again.",
        CloseReason.NoResponse =>
            "The server responds, but its UDP port {[STATIC]} doesn't. Ask its owner to open it, or try another network.",
        CloseReason.RoomFull when isLocal => "This match is full. Try another one.",
        CloseReason.RoomFull => "This match is full. Create a room to play with up to eight people.",
        CloseReason.NoRoom => "This match has already ended.",
        CloseReason.HostLeft => "The host has left.",
        CloseReason.ServerStopped => "The server was shut down.",
        CloseReason.VersionMismatch => "This match runs a different game version. All players need the same one.",
        CloseReason.NotInvited => "This room is invite-only.",
        CloseReason.Flooding => "You were removed from the match because this computer sent too much data.",
        _ => "You lost connection to the match. If it is still running, you can join it again.",
    };
}
