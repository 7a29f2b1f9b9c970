namespace Network;

/// <summary>Keys of a room's properties, which are also visible in the list of rooms.</summary>
public static class RoomKeys
{
    public const string Name = "name", Mode = "gm", Arena = "korrid";

    /// <summary>Round length in seconds.</summary>
    public const string RoundTime = "RT";

    /// <summary>Not empty in rooms of quick play, which change the arena after some rounds.</summary>
    public const string RoundsHere = "rounds";

    /// <summary>Not empty if only friends of its players can find the room.</summary>
    public const string ForFriends = "friends";

    /// <summary>Not empty from the last minute of a round until the next one starts. Quick play skips the room during that time.</summary>
    public const string EndsSoon = "endsSoon";

    /// <summary>All match settings, serialized by the game.</summary>
    public const string Settings = "GSD";
}

/// <summary>Keys of a member's properties. The online server sets the name and the account itself.</summary>
public static class MemberKeys
{
    public const string Name = "name", Account = "uid", Look = "look", Level = "level";
}
