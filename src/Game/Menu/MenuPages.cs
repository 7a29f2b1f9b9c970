using Engine.Interface;
using Game.Hud;
using Game.Interface;

namespace Game.Menu;

/// <summary>All pages of the menu. The first of a place is where its name in the bar leads.</summary>
static class MenuPages
{
    public static MenuPage[] All() =>
    [
        new HomePage(),
        new SelectGameMode(),
        new MissionPanel(),
        new GunSelectPanel(),
    ];

    /// <summary>Windows as they look when something has happened, for <c>--panel</c> and for tests that look at each.</summary>
    static readonly Dictionary<string, Func<Panel>> windows = new()
    {
        [nameof(SettingsPanel)] = static () => new SettingsPanel(),
        [nameof(ControlsPanel)] = static () => new ControlsPanel(),
        [nameof(TouchLayoutPanel)] = static () => new TouchLayoutPanel(),
        [nameof(EnterNamePopup)] = static () => new EnterNamePopup(),
        [nameof(ExitPanelPopup)] = static () => new ExitPanelPopup(static () => { }),
        [nameof(GalleryPanel)] = static () => new GalleryPanel(),
    };

    public static IEnumerable<Panel> Windows => windows.Values.Select(static make => make());
    public static Panel? Window(string name) => windows.GetValueOrDefault(name)?.Invoke();
}
