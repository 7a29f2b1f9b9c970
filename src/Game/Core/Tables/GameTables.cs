using System.Runtime.ExceptionServices;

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
        // Side by side: most of the time, the runtime compiles the reader of a table.
        Action[] tables =
        [
            static () => _ = WeaponTable.Instance,
            static () => _ = LevelTable.Instance,
            static () => _ = MissionTable.Instance,
            static () => _ = CrateTable.Instance,
            static () => _ = CountryTable.Instance,
            static () => _ = CharacterTable.Instance,
            static () => _ = OutfitTable.Instance,
        ];
        try { Parallel.Invoke(tables); }
        catch (AggregateException mistakes) { ExceptionDispatchInfo.Throw(mistakes.InnerExceptions[0]); }
        foreach (string code in Texts.Languages.Keys) Texts.Has("", code);
        _ = GameValues.MaxHealth;
    }
}
