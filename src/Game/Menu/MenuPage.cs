using Engine.Interface;
using Game.Interface;

namespace Game.Menu;

/// <summary>Sections of the menu, from left to right.</summary>
public enum MenuSection { Home, Play, Armoury, Fighter, Supplies, Career }

/// <summary>
/// Base class of the menu pages, which are listed in <see cref="MenuPages"/>. A page fills the window, below the menu bar. Pages of
/// the same section with a tab are shown as tabs. A page with a title is a subpage with a back button.
/// </summary>
public abstract class MenuPage(MenuSection section, string tab = "", string title = "") : Panel
{
    /// <summary>Margins of the content: at the sides, below the bar, below tabs or a title, and at the bottom.</summary>
    public static float Margin => MenuUi.IsPortrait ? 24 : 40;
    public static float ContentTop => MenuBar.Height + 20;
    public static float BelowTabs => ContentTop + 44;
    public static float Bottom => MenuUi.IsPortrait ? 24 : 32;

    protected static MainMenuManager Menu => MainMenuManager.Instance!;

    public MenuSection Section => section;

    /// <summary>Caption of its tab, which appears once the section has several. The only page of a section needs none.</summary>
    public string Tab { get; } = tab == "" && title == "" ? section.ToString().ToUpperInvariant() : tab;
    public string Title => title;

    /// <summary>The heading of a subpage. Override it if the title depends on the state.</summary>
    public virtual Element Heading() => Ui.Heading(title, 26);

    /// <summary>The camera view while the page is open.</summary>
    public virtual MenuView View => MenuView.Roofs;

    /// <summary>Something on the page needs attention, so its section and tab show a dot.</summary>
    public virtual bool HasNews => false;

    /// <summary>Opens instead of the first page of its section.</summary>
    public virtual bool OpensFirst => false;

    /// <summary>The page opens because the player goes back to it, so it shows what they had selected.</summary>
    public bool IsReturn { get; internal set; }

    /// <summary>Only going back is possible, as in a room.</summary>
    public virtual bool LocksNavigation => false;

    /// <summary>The menu handles keys for its page and the bar.</summary>
    public sealed override bool CapturesInput => false;
}
