namespace Game.Services;

/// <summary>Optional rewarded video ads. The provider mutes the game while one is shown.</summary>
public interface IAdverts
{
    bool IsReady { get; }

    /// <summary>
    /// Shows an ad. Calls <paramref name="watched"/> after a complete view, <paramref name="notAvailable"/> if there is no ad, and neither
    /// if the player closes it early.
    /// </summary>
    void Show(string tag, Action watched, Action? notAvailable = null);
}
