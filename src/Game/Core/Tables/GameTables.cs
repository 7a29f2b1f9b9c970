namespace Game.Core.Tables;

/// <summary>Loads all data tables.</summary>
public static class GameTables
{
    /// <summary>
    /// Reads all tables and throws a <see cref="TableException"/> if one is invalid. Call it at startup, so that errors don't appear in the
    /// middle of a match.
    /// </summary>
    public static void Read()
    {
        _ = (WeaponTable.Instance, LevelTable.Instance, MissionTable.Instance, CrateTable.Instance,
            CountryTable.Instance, CharacterTable.Instance, OutfitTable.Instance);
        foreach (string code in Texts.Languages.Keys) Texts.Has("", code);
        _ = GameValues.MaxHealth;
    }
}
