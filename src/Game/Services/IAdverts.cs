namespace Game.Services;

/// <summary>
/// Short films that one may watch for a reward. Nobody is ever made to. Whoever shows them keeps the game's own sounds silent meanwhile.
/// </summary>
public interface IAdverts
{
    bool IsReady { get; }

    /// <summary>The reward is due when the film was watched to its end. One of both is called, or none when it was closed early.</summary>
    void Show(string tag, Action watched, Action? notAvailable = null);
}
