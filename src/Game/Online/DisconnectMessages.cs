using Network;

namespace Game.Online;

/// <summary>Messages for players whose match has ended or who can't join.</summary>
public static class DisconnectMessages
{
    /// <summary>Term of the message for a reason.</summary>
    public static string MessageOf(CloseReason reason) => reason switch
    {
        CloseReason.NoResponse => "The host doesn't answer. Check the firewall on both computers and try again.",
        CloseReason.RoomFull => "This match is full. Try another one.",
        CloseReason.NoRoom => "This match has already ended.",
        CloseReason.HostLeft => "The host ended the match.",
        CloseReason.ServerStopped => "The server was shut down.",
        CloseReason.VersionMismatch => "This match runs a different game version.",
        CloseReason.NotInvited => "This room is invite-only.",
        CloseReason.Flooding => "You were removed from the match because this computer sent too much data.",
        _ => "You lost connection to the match.",
    };
}
