namespace Game.Core;

/// <summary>What a scene object is to the rules, where its class does not say it.</summary>
public static class Tags
{
    /// <summary>This device's player; all the others.</summary>
    public const string Player = "Player", Enemy = "Enemy";

    /// <summary>The parts of a body that are struck differently.</summary>
    public const string Head = "head", Armour = "Armour", Shield = "Shield";
}
