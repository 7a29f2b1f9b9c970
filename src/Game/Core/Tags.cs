namespace Game.Core;

/// <summary>Tags of scene objects, for rules that can't tell them apart by class.</summary>
public static class Tags
{
    /// <summary>The local player, and all other players.</summary>
    public const string Player = "Player", Enemy = "Enemy";

    /// <summary>Body parts with their own damage rules.</summary>
    public const string Head = "head", Armour = "Armour", Shield = "Shield";
}
