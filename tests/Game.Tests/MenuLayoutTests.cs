using System.Numerics;
using Content;
using Engine;
using Engine.Interface;
using Game;
using Game.Core;
using Game.Interface;
using Game.Menu;
using Game.Menu.Gifts;

namespace Tests;

/// <summary>In all window sizes and languages, labels of the menu don't overlap and stay within their controls.</summary>
public sealed class MenuLayoutTests : GameTest
{
    const float Slack = 1.5f;

    static MenuLayoutTests() => GameContent.Register();

    [Theory]
    [InlineData(1280, 720)]
    [InlineData(640, 360)]
    [InlineData(1720, 720)]
    [InlineData(720, 1280)]
    [InlineData(600, 960)]
    public void Labels_fit_and_do_not_overlap(int width, int height)
    {
        GameRoot.Build(World);
        World.Drawing.WindowSize = new(width, height);
        var faults = new SortedSet<string>();
        foreach (string language in Texts.Languages.Keys)
        {
            Texts.Language = language;
            World.LoadScene(MenuScene.Name);
            World.Run(1.2f);
            var menu = MainMenuManager.Instance!;
            foreach (var page in MenuPages.All())
            {
                menu.Open(page);
                Look($"{language} {page.GetType().Name} {page.Tab}");
            }
            foreach (var window in MenuPages.Windows.Where(static w => w is not GalleryPanel))
            {
                menu.Open(window);
                Look($"{language} {window.GetType().Name}");
                window.Close();
            }
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults));

        void Look(string where)
        {
            World.Run(.5f);
            var shown = new List<(Label Label, Rect Text)>();
            foreach (var canvas in World.Interface.Canvases)
                foreach (var label in Labels(canvas))
                {
                    var text = TextOf(label);
                    if (Ground(label) is not { } ground || !ground.CanvasBounds.Inset(-Slack).Contains(text.TopLeft)
                        || !ground.CanvasBounds.Inset(-Slack).Contains(text.TopLeft + text.Size))
                        faults.Add($"{where}: \"{label.Text}\" leaves its ground");
                    foreach (var (other, place) in shown)
                        if (Overlap(text, place)) faults.Add($"{where}: \"{label.Text}\" lies over \"{other.Text}\"");
                    shown.Add((label, text));
                }
        }
    }

    [Fact]
    public void Resizing_the_window_keeps_the_page()
    {
        GameRoot.Build(World);
        World.LoadScene(MenuScene.Name);
        World.Run(.5f);
        var menu = MainMenuManager.Instance!;
        menu.Go<GiftsPage>();
        foreach (var (window, wide) in ((Vector2, float)[])[(new(720, 1280), 720), (new(1280, 720), 1280)])
        {
            World.Drawing.WindowSize = window;
            World.Run(.2f);
            Assert.Equal((MenuSection.Supplies, wide),
                (menu.Section, World.Interface.Canvases.Single(static c => c.Name == "menu").Extent.X));
            new Screen(World).Click("Exchange");
            new Screen(World).Click("Rewards");
        }
    }

    /// <summary>Visible labels: neither covered by a window nor scrolled out of view.</summary>
    IEnumerable<Label> Labels(Element under)
    {
        foreach (var child in under.Children)
        {
            if (child is not Element { ActiveInHierarchy: true, Alpha: > 0 } e || e is Scroller) continue;
            if (e is Label { Text.Length: > 0 } label && InFront(label)) yield return label;
            foreach (var below in Labels(e)) yield return below;
        }
    }

    bool InFront(Label label) =>
        World.Interface.At(label.CanvasBounds.Centre * label.Canvas!.PixelsPerUnit) is not { } top || label.IsWithin(top)
            || top.IsWithin(label.Parent);

    static Rect TextOf(Label label)
    {
        var area = label.CanvasBounds;
        var size = label.Wraps ? new Vector2(area.Width, label.DesiredSize.Y) : Vector2.Min(label.DesiredSize, new(4000));
        return new(area.X + (area.Width - size.X) * label.Align, area.Y + (area.Height - size.Y) * label.VerticalAlign, size.X, size.Y);
    }

    /// <summary>The nearest button or pane around a label, or the whole window.</summary>
    static Element? Ground(Label label)
    {
        for (var e = label.Parent as Element; e is not null; e = e.Parent as Element) if (e is Button or Pane or Box or Canvas) return e;
        return null;
    }

    static bool Overlap(in Rect a, in Rect b) =>
        Math.Min(a.X + a.Width, b.X + b.Width) - Math.Max(a.X, b.X) > Slack
            && Math.Min(a.Y + a.Height, b.Y + b.Height) - Math.Max(a.Y, b.Y) > Slack * 2;

}
