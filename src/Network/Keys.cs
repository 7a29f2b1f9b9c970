namespace Network;

/// <summary>What is told of a room, also to those who look for one.</summary>
public static class RoomKeys
{
    public const string Name = "name", Mode = "gm", Arena = "korrid";

    /// <summary>Seconds of a round; the settings know only whole minutes.</summary>
    public const string RoundTime = "RT";

    /// <summary>So many rounds are played in an arena; then all go on to another one. Empty: as long as they like.</summary>
    public const string RoundsHere = "rounds";

    /// <summary>Not empty: only friends find it.</summary>
    public const string ForFriends = "friends";

    /// <summary>Not empty in the last minute of a round and until the next one: quick play doesn't find the room then.</summary>
    public const string EndsSoon = "endsSoon";

    /// <summary>All settings of the match, as the game writes them.</summary>
    public const string Settings = "GSD";
}

/// <summary>What members tell of themselves; a server that knows them says the name and the account for them.</summary>
public static class MemberKeys
{
    public const string Name = "name", Account = "uid", Look = "look", Level = "level";
}
