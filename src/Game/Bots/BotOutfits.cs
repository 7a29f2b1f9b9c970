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
        (4, 10),                                                  // Medic, Surgeon
        (1, 7),                                                   // Scout, Shade
        (3, 9),                                                   // Ranger, Echo
        (5, 11),                                                  // Raider, Fury
        (2, 8),                                                   // Guard, Breaker
        (6, 12),                                                  // Sentinel, Rampart
        (13, 14),                                                 // Veteran, Rocketeer
    ];

    /// <summary>One of the type's two characters, but not the one of the local player.</summary>
    public static Outfit Choose(int kind, int besides)
    {
        var (one, other) = characters[kind % characters.Length];
        var random = World.Current.Random;
        int who = one == besides || other != besides && random.Next(2) == 1 ? other : one;
        int[] textures = GameBalance.BotTextures[CharacterTable.Instance.GetPlayer(who).PlayerId - 1];
        return new(who, textures[random.Next(textures.Length)]);
    }
}
