using Engine;
using Engine.Interface;
using Game.Interface;

namespace Game.Menu;

/// <summary>
/// One window at a time, over the menu or a match. One that follows from another takes its place, and gives it back when it closes. Each
/// is made for its opening and ends with it.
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

    /// <summary>A little, so that what one already aims at stays where it is.</summary>
    static void Grow(Pane pane) => World.Tweens.Start(GrowIn, share =>
    {
        pane.Alpha = share;
        pane.LocalScale = new(.96f + .04f * share);
    }, pane).With(Ease.OutQuad);

    /// <summary>All of them, as when another scene is loaded.</summary>
    public void CloseAll() { foreach (var window in open) window.Close(); }

    /// <summary>Late, so that there is no frame without a window between two of them.</summary>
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
