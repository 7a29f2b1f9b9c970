using System.Numerics;
using Engine;
using Engine.Interface;
using Game.Interface;

namespace Game.Menu;

/// <summary>
/// A stack of windows over the menu or a match, of which only the top one is visible. Windows are
/// created when opened and destroyed when closed.
/// </summary>
public sealed class MenuWindows : Component
{
    const float GrowSeconds = .2f;

    /// <param name="PreviousFocus">The focused element below the window, which gets the focus back.</param>
    sealed record Window(Panel Panel, Element? PreviousFocus)
    {
        public Element Root => (Element)Panel.Object;
    }

    readonly List<Window> windows = [];
    Vector2 extent;

    public bool IsOpen => windows.Count > 0;

    public void Open(Panel panel)
    {
        var focus = RemoveClosed() ?? World.Interface.Focus;
        if (IsOpen) windows[^1].Root.Alpha = 0;
        windows.Add(new(panel, focus));
        World.Interface.SetFocus(null);                           // or typing would continue in a field that is hidden now
        var root = Object.Add(panel.Build());
        panel.Show();
        foreach (var child in root.Children) if (child is Pane pane) Grow(pane);
    }

    /// <summary>Grows only slightly, so that buttons stay where the player aims.</summary>
    static void Grow(Pane pane) => World.Tweens.Start(GrowSeconds, share =>
    {
        pane.Alpha = share;
        pane.LocalScale = new(.96f + .04f * share);
    }, pane).With(Ease.OutQuad);

    /// <summary>After the window has changed its shape, shrinks the windows that were built for the previous one until they fit.</summary>
    void FitToCanvas()
    {
        if (((Element)Object).Canvas!.Extent is var now && now == extent) return;
        extent = now;
        foreach (var window in windows)
            foreach (var child in window.Root.Children)
                if (child is Stack { DesiredSize: var size } pane)
                    pane.LocalScale = new(Math.Min(1, Math.Min(now.X / size.X, now.Y / size.Y)));
    }

    /// <summary>Closes all windows, for example when a scene is loaded.</summary>
    public void CloseAll() { foreach (var window in windows) window.Panel.Close(); }

    /// <summary>Runs late, so that there is no frame without a window when one replaces another.</summary>
    protected override void OnLateFrame()
    {
        if (!IsOpen) return;
        FitToCanvas();
        if (windows[^1].Panel.Shown) return;
        var focus = RemoveClosed();
        if (IsOpen) windows[^1].Root.Alpha = 1;
        if (focus.Exists() && focus.ActiveInHierarchy && !World.Interface.Focus.Exists()) World.Interface.SetFocus(focus);
    }

    /// <summary>Removes closed windows from the top, and returns the element that had the focus before they opened.</summary>
    Element? RemoveClosed()
    {
        Element? focus = null;
        for (; IsOpen && windows[^1] is { Panel.Shown: false } closed; windows.RemoveAt(windows.Count - 1))
        {
            focus = closed.PreviousFocus;
            closed.Root.Destroy();
        }
        return focus;
    }
}
