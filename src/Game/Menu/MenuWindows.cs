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
    const float GrowIn = .2f;

    readonly List<Panel> open = [];

    public bool IsOpen => open.Count > 0;

    public void Open(Panel window)
    {
        if (IsOpen) ((Element)open[^1].Object).Alpha = 0;
        open.Add(window);
        var root = Object.Add(window.Build());
        window.Show();
        foreach (var child in root.Children) if (child is Pane pane) Grow(pane);
    }

    /// <summary>Grows only slightly, so that buttons stay where the player aims.</summary>
    static void Grow(Pane pane) => World.Tweens.Start(GrowIn, share =>
    {
        pane.Alpha = share;
        pane.LocalScale = new(.96f + .04f * share);
    }, pane).With(Ease.OutQuad);

    /// <summary>Closes all windows, for example when a scene is loaded.</summary>
    public void CloseAll() { foreach (var window in open) window.Close(); }

    /// <summary>Runs late, so that there is no frame without a window when one replaces another.</summary>
    protected override void OnLateFrame()
    {
        if (!IsOpen || open[^1].Shown) return;
        for (int i = open.Count - 1; i >= 0; i--)
            if (!open[i].Shown)
            {
                open[i].Object.Destroy();
                open.RemoveAt(i);
            }
        if (IsOpen) ((Element)open[^1].Object).Alpha = 1;
    }
}
