namespace Game.Services;

/// <summary>Short films that one may watch for a reward. Nobody is ever made to.</summary>
public interface IAdverts
{
    bool IsReady { get; }

    /// <summary>One begins or is over: the game is silent meanwhile.</summary>
    event Action<bool>? Playing;

    /// <summary>The reward is due when the film was watched to its end. One of both is called, or none when it was closed early.</summary>
    void Show(string tag, Action watched, Action? notAvailable = null);
}
