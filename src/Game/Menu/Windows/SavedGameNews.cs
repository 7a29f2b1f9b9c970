using Engine;
using Engine.Interface;

namespace Game.Menu;

/// <summary>Reports problems with the saved game once, because few players read the error output.</summary>
static class SavedGameNews
{
    static readonly PerWorld<int> told = new();

    public static Panel? WhenDue()
    {
        var reports = World.Current.Storage.Reports;
        if (told.Value == reports.Count) return null;
        string news = string.Join("\n\n", reports.Skip(told.Value));
        told.Value = reports.Count;
        return new MessagePopup("SAVED GAME", news, ("OK", null));
    }
}
