using Game.Modes;

namespace Game.Tutorial;

/// <summary>Looks like a deathmatch, but only the script ends it.</summary>
sealed class TutorialMode() : GameMode("Tutorial", "Deathmatch", "", "skull")
{
    public override Decision? Decide(IMatch match) => null;
}
