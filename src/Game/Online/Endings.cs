using Network;

namespace Game.Online;

/// <summary>What a player reads when he is out of a room, or never got in.</summary>
public static class Endings
{
    /// <summary>The term of one sentence.</summary>
    public static string WordsOf(Ending why) => why switch
    {
        Ending.NoAnswer => "The host doesn't answer. Check the firewall on both computers and try again.",
        Ending.RoomFull => "This match is full. Try another one.",
        Ending.NoRoom => "This match has already ended.",
        Ending.HostLeft => "The host ended the match.",
        Ending.TooOld => "The host has a newer version. Update your game to join.",
        Ending.TooNew => "The host has an older version and must update before you can join.",
        Ending.NotInvited => "This room is invite-only.",
        Ending.TooMuch => "You were removed from the match because this computer sent too much data.",
        _ => "You lost connection to the match.",
    };
}
