using Network;

namespace Game.Online;

/// <summary>What a player reads when he is out of a room, or never got in.</summary>
public static class Endings
{
    /// <summary>The term of one sentence.</summary>
    public static string WordsOf(Ending why) => why switch
    {
        Ending.NoAnswer => "Nobody answers there. A firewall may be in the way.",
        Ending.RoomFull => "All places there are taken.",
        Ending.NoRoom => "This game is over.",
        Ending.HostLeft => "The host has ended the game.",
        Ending.TooOld => "They play a newer version of the game.",
        Ending.TooNew => "They play an older version of the game.",
        Ending.NotInvited => "One needs an invitation for this room.",
        Ending.TooMuch => "The room has shut this computer out.",
        _ => "The connection to the game is lost.",
    };
}
