using Engine;
using Game.Match;

namespace Game.Weapons.Explosives;

/// <summary>Something that goes on by itself for a while. The next round begins without it, however soon that is.</summary>
public abstract class OfThisRound : Component
{
    protected override void OnEnabled() => GameManager.GameRestart += Object.Release;
    protected override void OnDisabled() => GameManager.GameRestart -= Object.Release;
}
