using Network;

namespace Game.Online;

/// <summary>Messages for players whose match has ended or who can't join.</summary>
public static class Endings
{
    /// <summary>Term of the message for a reason.</summary>
    public static string WordsOf(Ending why) => why switch
    {
        Ending.NoAnswer => "The host doesn't answer. Check the firewall on both computers and try again.",
        Ending.RoomFull => "This match is full. Try another one.",
        Ending.NoRoom => "This match has already ended.",
        Ending.HostLeft => "The host ended the match.",
        Ending.ServerStopped => "The server was shut down.",
        Ending.VersionMismatch => "This match runs a different game version.",
        Ending.NotInvited => "This room is invite-only.",
        Ending.TooMuch => "You were removed from the match because this computer sent too much data.",
        _ => "You lost connection to the match.",
    };
}
