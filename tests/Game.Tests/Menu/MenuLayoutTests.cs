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

/// <summary>In all window sizes and languages, labels and controls of the menu don't overlap and stay within their panes.</summary>
public sealed class MenuLayoutTests : GameTest
{
    const float Slack = 1.5f;

    /// <summary>A server's news, and addresses of all web pages.</summary>
    const string WebPages = """
        {
            "feedPage1Links": "Tips and tactics|Simple tactics that win matches.|Read|https://example.org|00",
            "pageWebsite": "https://example.org", "pageSocial": "https://example.org", "pagePhotos": "https://example.org",
            "pageVideos": "https://example.org", "pageForum": "https://example.org", "pageSupport": "https://example.org",
            "pageAbout": "https://example.org"
        }
        """;

    static MenuLayoutTests() => GameContent.Register();

    [Theory]
    [InlineData(1280, 720)]
    [InlineData(640, 360)]
    [InlineData(1720, 720)]
    [InlineData(720, 1280)]
    [InlineData(600, 960)]
    public void Labels_and_controls_fit_and_do_not_overlap(int width, int height)
    {
        GameValues.ApplyServerValues(WebPages);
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
            FindOverlappingControls(where, faults);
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

    void FindOverlappingControls(string where, SortedSet<string> faults)
    {
        var shown = new Screen(World).All().ToList();
        var labels = shown.OfType<Label>().Where(l => l.Text.Length > 0 && InFront(l)).ToList();
        var controls = shown.Where(static e => e is Button or Slider or Toggle or TextInput)
            .Select(static e => (Control: e, Area: VisibleArea(e)))
            .Where(c => c.Area is { Width: > 0, Height: > 0 } && IsInFront(c.Control, c.Area)).ToList();
        for (int i = 0; i < controls.Count; i++)
        {
            var (control, area) = controls[i];
            if (Ground(control) is not { } ground || !ground.CanvasBounds.Inset(-Slack).Contains(area.TopLeft)
                || !ground.CanvasBounds.Inset(-Slack).Contains(area.TopLeft + area.Size))
                faults.Add($"{where}: {Describe(control)} leaves its pane");
            foreach (var (other, place) in controls.Take(i))
                if (!control.IsWithin(other) && !other.IsWithin(control) && Overlap(area, place))
                    faults.Add($"{where}: {Describe(control)} overlaps {Describe(other)}");
            foreach (var label in labels)
                if (!label.IsWithin(control) && Overlap(area, TextOf(label)))
                    faults.Add($"{where}: {Describe(control)} overlaps \"{label.Text}\"");
        }

        string Describe(Element control)
        {
            string text = labels.Find(l => l.IsWithin(control)) is { } label ? label.Text.ToString() : control.Name;
            return $"{control.GetType().Name} \"{text}\" at {control.CanvasBounds.TopLeft:0}";
        }
    }

    /// <summary>The part of an element that isn't scrolled out of view.</summary>
    static Rect VisibleArea(Element element)
    {
        var bounds = element.CanvasBounds;
        var (min, max) = (bounds.TopLeft, bounds.TopLeft + bounds.Size);
        for (var e = element.Parent as Element; e is not null; e = e.Parent as Element)
            if (e is { Clips: true, CanvasBounds: var view })
                (min, max) = (Vector2.Max(min, view.TopLeft), Vector2.Min(max, view.TopLeft + view.Size));
        return new(min.X, min.Y, max.X - min.X, max.Y - min.Y);
    }

    /// <summary>True if no other panel covers the control.</summary>
    bool IsInFront(Element control, in Rect area) => World.Interface.At(area.Centre * control.Canvas!.PixelsPerUnit) is not { } top
        || control.IsWithin(top) || PanelOf(top) == PanelOf(control);

    static Panel? PanelOf(Element element)
    {
        for (var e = element; e is not null; e = e.Parent as Element) if (e.Find<Panel>() is { } panel) return panel;
        return null;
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
        float scale = label.Area.Width > 0 ? area.Width / label.Area.Width : 1;
        var size = label.Wraps ? new Vector2(area.Width, label.DesiredSize.Y * scale) : Vector2.Min(label.DesiredSize * scale, new(4000));
        return new(area.X + (area.Width - size.X) * label.Align, area.Y + (area.Height - size.Y) * label.VerticalAlign, size.X, size.Y);
    }

    /// <summary>The nearest button or pane around an element, or the whole window.</summary>
    static Element? Ground(Element element)
    {
        for (var e = element.Parent as Element; e is not null; e = e.Parent as Element) if (e is Button or Pane or Box or Canvas) return e;
        return null;
    }

    static bool Overlap(in Rect a, in Rect b) =>
        Math.Min(a.X + a.Width, b.X + b.Width) - Math.Max(a.X, b.X) > Slack
            && Math.Min(a.Y + a.Height, b.Y + b.Height) - Math.Max(a.Y, b.Y) > Slack * 2;
}
