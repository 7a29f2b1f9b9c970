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

    readonly List<Panel> windows = [];

    public bool IsOpen => windows.Count > 0;

    public void Open(Panel window)
    {
        if (IsOpen) ((Element)windows[^1].Object).Alpha = 0;
        windows.Add(window);
        var root = Object.Add(window.Build());
        window.Show();
        foreach (var child in root.Children) if (child is Pane pane) Grow(pane);
    }

    /// <summary>Grows only slightly, so that buttons stay where the player aims.</summary>
    static void Grow(Pane pane) => World.Tweens.Start(GrowSeconds, share =>
    {
        pane.Alpha = share;
        pane.LocalScale = new(.96f + .04f * share);
    }, pane).With(Ease.OutQuad);

    /// <summary>Closes all windows, for example when a scene is loaded.</summary>
    public void CloseAll() { foreach (var window in windows) window.Close(); }

    /// <summary>Runs late, so that there is no frame without a window when one replaces another.</summary>
    protected override void OnLateFrame()
    {
        if (!IsOpen || windows[^1].Shown) return;
        for (int i = windows.Count - 1; i >= 0; i--)
            if (!windows[i].Shown)
            {
                windows[i].Object.Destroy();
                windows.RemoveAt(i);
            }
        if (IsOpen) ((Element)windows[^1].Object).Alpha = 1;
    }
}
