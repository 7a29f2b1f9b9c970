namespace Game.Core;

/// <summary>Tags of scene objects, for rules that can't tell them apart by class.</summary>
public static class Tags
{
    /// <summary>Body parts with their own damage rules.</summary>
    public const string Head = "head", Armour = "Armour", Shield = "Shield";
}
