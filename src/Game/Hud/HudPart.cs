using Engine.Interface;
using Game.Match;
using Game.Player;

namespace Game.Hud;

/// <summary>
/// One thing that the screen shows of a match. It is built with the arena and ends with it, so it may listen to the match and
/// to this device's player without ever letting go.
/// </summary>
public abstract class HudPart : Panel
{
    public override bool TakesKeys => false;

    protected GameManager Match { get; private set; } = null!;
    protected PlayerManager Player { get; private set; } = null!;

    internal void Begin(GameManager match, PlayerManager player)
    {
        (Match, Player) = (match, player);
        Begin();
    }

    /// <summary>The player takes part: listen to what should be shown.</summary>
    protected virtual void Begin() { }
}
