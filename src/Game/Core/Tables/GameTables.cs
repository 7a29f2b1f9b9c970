namespace Game.Core.Tables;

/// <summary>All tables at once.</summary>
public static class GameTables
{
    /// <summary>
    /// Throws a <see cref="TableException"/> when one holds a mistake. Before the game begins: in the middle of a match there would be
    /// nobody to tell, and play would go on without whatever needed the table.
    /// </summary>
    public static void Read()
    {
        _ = (WeaponUpgradeDataHolder.Instance, LevelDataHolder.Instance, MissionsDataHolder.Instance, CrateDataHolder.Instance,
            CountryDataHolder.Instance, PlayerCombinationsHolder.Instance, PlayerCustomizableItemsHolder.Instance);
        foreach (string code in Texts.Languages.Keys) Texts.Has("", code);
        _ = UpdateChecker.MaxHealth;
    }
}
