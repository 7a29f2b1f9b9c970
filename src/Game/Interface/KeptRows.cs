using Engine.Interface;

namespace Game.Interface;

/// <summary>
/// Updates the rows of a list. Rows whose content hasn't changed stay, so that players can press them while others come and go.
/// </summary>
public sealed class KeptRows(Element list)
{
    Dictionary<object, Element> before = [], shown = [];

    /// <summary>Adds the next row from the top, or keeps the one with an equal content.</summary>
    /// <param name="content">Everything that the row shows, except what the caller updates in the returned row.</param>
    public T Add<T>(object content, Func<T> create) where T : Element
    {
        if (!before.Remove(content, out var row)) row = list.Add(create());
        if (row.SiblingIndex != shown.Count) row.SiblingIndex = shown.Count;
        shown[content] = row;
        return (T)row;
    }

    /// <summary>Removes the rows that weren't added again.</summary>
    public void End()
    {
        foreach (var old in before.Values) old.Destroy();
        before.Clear();
        (before, shown) = (shown, before);
    }
}
