using System.Globalization;
using Engine;
using Engine.Interface;
using Game.Core;

namespace Game.Menu.Popups;

/// <summary>Reports problems with the saved game once, because few players read the error output.</summary>
static class SavedGameReport
{
    static readonly PerWorld<int> reportedCount = new();

    public static Panel? CreateIfDue()
    {
        var reports = World.Current.Storage.Reports;
        if (reportedCount.Value == reports.Count) return null;
        string text = string.Join("\n\n", reports.Skip(reportedCount.Value)
            .Select(static report => string.Format(CultureInfo.InvariantCulture, Texts.Of(report.Format), report.GetArguments())));
        reportedCount.Value = reports.Count;
        return new MessagePopup("SAVED GAME", text, ("OK", null));
    }
}
