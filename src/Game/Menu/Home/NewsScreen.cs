using Game.Core;

namespace Game.Menu;

/// <summary>
/// A page of the news, as the game's values have it: title, description, button, address and two flags, with "|" between them.
/// </summary>
sealed record NewsScreen(string Title, string Description, string Button, string Link, bool IsFilm)
{
    const int Pages = 4;

    /// <summary>A text with fewer parts is no page.</summary>
    public static NewsScreen[] All => [.. Enumerable.Range(1, Pages).Select(static n => UpdateChecker.FeedPage(n).Split('|'))
        .Where(static parts => parts.Length >= 5).Select(static p => new NewsScreen(p[0], p[1], p[2], p[3], p[4].EndsWith('1')))];
}
