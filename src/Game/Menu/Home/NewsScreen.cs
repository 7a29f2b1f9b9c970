using Game.Core;
using Game.Economy;
using Game.Services;

namespace Game.Menu;

/// <summary>A news item, parsed from the game's values: title, description, button, address and two flags, separated by "|".</summary>
sealed record NewsScreen(string Title, string Description, string Button, string Link, bool IsFilm)
{
    const int Pages = 4;

    /// <summary>Valid news items that have a link, today's first.</summary>
    public static NewsScreen[] All
    {
        get
        {
            NewsScreen[] all = [.. Enumerable.Range(1, Pages).Select(static n => GameValues.FeedPage(n).Split('|'))
                .Where(static parts => parts.Length >= 5 && Browser.CanOpen(parts[3]))
                .Select(static p => new NewsScreen(p[0], p[1], p[2], p[3], p[4].EndsWith('1')))];
            int today = all.Length == 0 ? 0 : GameClock.Today.DayOfYear % all.Length;
            return [.. all[today..], .. all[..today]];
        }
    }
}
