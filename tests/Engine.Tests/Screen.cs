using System.Numerics;
using Engine;
using Engine.Input;
using Engine.Interface;

namespace Tests;

/// <summary>Uses the interface as a player does: controls that are covered, hidden or disabled can't be clicked.</summary>
public sealed class Screen(World world)
{
    readonly List<(Vector2 Place, double Time)> clicks = [];

    /// <summary>Whether this text is visible.</summary>
    public bool Shows(string text) => Labels(text).Any();

    /// <summary>Runs the game in real time until this text is visible, for answers from the network. Throws after 10 seconds.</summary>
    public void WaitFor(string text)
    {
        for (int i = 0; i < 2000 && !Shows(text); i++)
        {
            Thread.Sleep(5);
            world.Step(.005f);
        }
        if (!Shows(text)) throw new InvalidOperationException($"\"{text}\" doesn't appear.");
    }

    /// <summary>
    /// Clicks the control with this text or name and runs the game for a moment. A second click at the same place waits first, because new
    /// controls ignore quick repetitions.
    /// </summary>
    public void Click(string textOrName)
    {
        var target = Find(textOrName)
            ?? throw new InvalidOperationException($"Nothing on the screen is called \"{textOrName}\". There is: {string.Join(", ",
                Labels().Select(l => l.Text.ToString()))}");
        var pixel = target.CanvasBounds.Centre * target.Canvas!.PixelsPerUnit;
        var hit = world.Interface.At(pixel);
        if (hit is null || !hit.IsWithin(target))
            throw new InvalidOperationException($"\"{textOrName}\" can't be clicked: there is {hit?.GetType().Name
                ?? "nothing"} {hit?.Name}");
        if (clicks.Exists(c => Vector2.Distance(pixel, c.Place) < 40 && world.RealTime < c.Time + .6)) world.Run(.6f);
        Press(pixel);
    }

    /// <summary>Clicks twice in quick succession, whatever is there by the second click.</summary>
    public void DoubleClick(string textOrName)
    {
        Click(textOrName);
        Press(clicks[^1].Place);
    }

    /// <summary>Clicks where this text is, even if something transparent covers it.</summary>
    public void ClickThrough(string text)
    {
        var label = Labels(text).First();
        Press(label.CanvasBounds.Centre * label.Canvas!.PixelsPerUnit);
    }

    void Press(Vector2 pixel)
    {
        clicks.Add((pixel, world.RealTime));
        world.Input.Feed(InputEvent.Moved(pixel, default));
        world.Input.Feed(InputEvent.Down(MouseButton.Left, pixel));
        world.Run(.04f);
        world.Input.Feed(InputEvent.Up(MouseButton.Left, pixel));
        world.Run(.04f);
    }

    public void Press(Key key)
    {
        world.Input.Feed(InputEvent.Down(key));
        world.Run(.04f);
        world.Input.Feed(InputEvent.Up(key));
        world.Run(.04f);
    }

    public void Press(PadButton button)
    {
        world.Input.Feed(InputEvent.Down(button));
        world.Run(.04f);
        world.Input.Feed(InputEvent.Up(button));
        world.Run(.04f);
    }

    /// <summary>The clickable control that a label belongs to.</summary>
    public Element? Find(string textOrName)
    {
        foreach (var element in All()) if (element.Name == textOrName) return element;
        foreach (var label in Labels(textOrName))
            for (Element? e = label; e is not null; e = e.Parent as Element) if (e.ReceivesPointer) return e;
        return null;
    }

    /// <summary>The first control beside a label, such as the slider of a setting.</summary>
    public Element? FindBeside(string text)
    {
        for (Element? row = Labels(text).First(); row is not null; row = row.Parent as Element)
            if (Below(row).FirstOrDefault(static e => e.CanFocus) is { } control) return control;
        return null;
    }

    IEnumerable<Label> Labels(string? text = null) =>
        All().OfType<Label>().Where(l => l.Text.Length > 0 && (text is null || l.Text.SequenceEqual(text)));

    /// <summary>All visible elements, front to back.</summary>
    public IEnumerable<Element> All() => world.Interface.Canvases.Reverse().SelectMany(Below);

    static IEnumerable<Element> Below(Element e)
    {
        if (!e.ActiveInHierarchy || e.Alpha <= 0) yield break;
        var children = new List<Element>();
        foreach (var child in e.Children) if (child is Element one) children.Add(one);
        children.Reverse();
        foreach (var child in children) foreach (var found in Below(child)) yield return found;
        yield return e;
    }
}
