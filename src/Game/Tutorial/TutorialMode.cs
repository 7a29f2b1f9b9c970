using Game.Modes;

namespace Game.Tutorial;

/// <summary>A deathmatch that only the tutorial script can end.</summary>
sealed class TutorialMode() : GameMode("Tutorial", "Deathmatch", "", "skull")
{
    public override Decision? Decide(IMatch match) => null;
}
