using Network;

namespace Game.Online;

/// <summary>Messages for players whose match has ended or who can't join.</summary>
public static class DisconnectMessages
{
    /// <summary>Term of the message for a reason.</summary>
    /// <param name="isLocal">True for a match on the local network. Those always have eight places.</param>
    public static string MessageOf(CloseReason reason, bool isLocal) => reason switch
    {
        CloseReason.NoResponse => "The host doesn't answer. Check the firewall on both computers and try again.",
        CloseReason.RoomFull when isLocal => "This match is full. Try another one.",
        CloseReason.RoomFull => "This match is full. Create a room to play with up to eight people.",
        CloseReason.NoRoom => "This match has already ended.",
        CloseReason.HostLeft => "The host ended the match.",
        CloseReason.ServerStopped => "The server was shut down.",
        CloseReason.VersionMismatch => "This match runs a different game version.",
        CloseReason.NotInvited => "This room is invite-only.",
        CloseReason.Flooding => "You were removed from the match because this computer sent too much data.",
        _ => "You lost connection to the match. If it is still running, you can join it again.",
    };
}
