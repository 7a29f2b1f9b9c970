using Engine;
using Game.Core;
using Game.Core.Tables;

namespace Game.Bots;

/// <summary>Characters of the bots. Each bot type has two of its own, so players can recognise it at a distance.</summary>
static class BotOutfits
{
    /// <summary>Character ids, in the order of <see cref="BotSkill.Of"/>.</summary>
    static readonly (int, int)[] characters =
    [
        (6, 12),                                                  // Sentinel, Rampart
        (13, 14),                                                 // Veteran, Rocketeer
        (4, 10),                                                  // Medic, Surgeon
        (1, 7),                                                   // Scout, Shade
        (3, 9),                                                   // Ranger, Echo
        (5, 11),                                                  // Raider, Fury
        (2, 8),                                                   // Guard, Breaker
    ];

    /// <summary>One of the type's two characters, but not the one of the local player.</summary>
    public static Outfit Choose(int kind, int except)
    {
        var (first, second) = characters[kind % characters.Length];
        var random = World.Current.Random;
        int character = first == except || second != except && random.Next(2) == 1 ? second : first;
        int[] textures = GameBalance.BotTextures[CharacterTable.Instance.Get(character).ModelId - 1];
        return new(character, textures[random.Next(textures.Length)]);
    }
}
