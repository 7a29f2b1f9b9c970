using Engine;
using Engine.Drawing;
using Game.Core.Tables;
using Game.Player;

namespace Content.Characters;

/// <summary>Builds the model of a character with a texture on demand. The tables define who wears what.</summary>
static class CharacterModels
{
    /// <summary>Chest widths of the six body types.</summary>
    static readonly float[] chestWidth = [1, 1.1f, .94f, .96f, 1.05f, 1.07f];

    /// <summary>Builders for the pieces of clothes.json.</summary>
    static readonly Dictionary<string, Action<CharacterMesh>> pieces = new()
    {
        ["Crested helmet"] = static m => m.CrestedHelmet(),
        ["Brimmed helmet"] = static m => m.BrimmedHelmet(),
        ["Signal helmet"] = static m => m.SignalHelmet(),
        ["Cross helmet"] = static m => m.CrossHelmet(),
        ["Horned helmet"] = static m => m.HornedHelmet(),
        ["Plumed helmet"] = static m => m.PlumedHelmet(),
        ["Deep hood"] = static m => m.DeepHood(),
        ["Bucket helmet"] = static m => m.BucketHelmet(),
        ["Dish helmet"] = static m => m.DishHelmet(),
        ["Beaked mask"] = static m => m.BeakedMask(),
        ["Maned helmet"] = static m => m.ManedHelmet(),
        ["Great helm"] = static m => m.GreatHelm(),
        ["Gas mask"] = static m => m.GasMask(),
        ["Flight helmet"] = static m => m.FlightHelmet(),

        ["Air tanks"] = static m => m.AirTanks(),
        ["Bedroll"] = static m => m.Bedroll(),
        ["Radio"] = static m => m.Radio(),
        ["Medicine chest"] = static m => m.MedicineChest(),
        ["Crossed blades"] = static m => m.CrossedBlades(),
        ["Reactor"] = static m => m.Reactor(),
        ["Cloak"] = static m => m.Cloak(),
        ["Sledgehammer"] = static m => m.Sledgehammer(),
        ["Loudspeakers"] = static m => m.Loudspeakers(),
        ["Flasks"] = static m => m.Flasks(),
        ["Exhausts"] = static m => m.Exhausts(),
        ["Tower shield"] = static m => m.TowerShield(),
        ["Great pack"] = static m => m.GreatPack(),
        ["Jet pack"] = static m => m.JetPack(),

        ["Round shoulders"] = static m => m.Shoulders(m.RoundShoulder),
        ["Layered shoulders"] = static m => m.Shoulders(m.LayeredShoulder),
        ["Slim shoulders"] = static m => m.Shoulders(m.SlimShoulder),
        ["Spiked shoulders"] = static m => m.Shoulders(m.SpikedShoulder),
        ["Winged shoulders"] = static m => m.Shoulders(m.WingedShoulder),
        ["Heavy shoulders"] = static m => m.Shoulders(m.HeavyShoulder),

        ["Coat tails"] = static m => m.CoatTails(),
        ["Battle skirt"] = static m => m.BattleSkirt(),
    };

    public static void Register()
    {
        for (int texture = 1; texture <= TextureColours.Count; texture++)
        {
            var colours = TextureColours.Of(texture);
            Resources.Register($"Colours/{texture}", () => new CharacterColours(Colour.Hex(colours.Plates), Colour.Hex(colours.Trim)));
        }
        foreach (var character in CharacterTable.Instance.All)
            for (int texture = 1; texture <= TextureColours.Count; texture++)
            {
                var colours = TextureColours.Of(texture);
                Resources.Register($"Fighter/{character.Id}/{texture}", () => Dress(character, colours));
            }
    }

    static CharacterLook Dress(Character character, TextureColours colours)
    {
        var body = new CharacterMesh(chestWidth[character.ModelId - 1], colours);
        foreach (var piece in character.Clothes) pieces[piece.Name](body);
        return new(body.Build(), colours.Tint);
    }
}
