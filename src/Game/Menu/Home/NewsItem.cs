using Game.Core;
using Game.Services;

namespace Game.Menu.Home;

/// <summary>A news item, parsed from the game's values: title, description, button and address, separated by "|".</summary>
sealed record NewsItem(string Title, string Description, string Button, string Link)
{
    const int MaxItems = 4;

    /// <summary>Valid news items that have a link, today's first.</summary>
    public static NewsItem[] All
    {
        get
        {
            NewsItem[] all = [.. Enumerable.Range(1, MaxItems).Select(static n => GameValues.FeedPage(n).Split('|'))
                .Where(static parts => parts.Length >= 4 && Browser.CanOpen(parts[3]))
                .Select(static p => new NewsItem(p[0], p[1], p[2], p[3]))];
            int today = all.Length == 0 ? 0 : GameClock.Today.DayOfYear % all.Length;
            return [.. all[today..], .. all[..today]];
        }
    }
}
