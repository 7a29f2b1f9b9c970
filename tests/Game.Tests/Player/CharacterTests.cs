using System.Numerics;
using Engine;
using Game.Bots;
using Game.Core;
using Game.Core.Tables;
using Game.Player;

namespace Tests;

/// <summary>Looks of the players in a match.</summary>
public sealed class CharacterTests : MatchTest
{
    [Fact]
    public void Outfits_are_unique_within_a_match()
    {
        var players = Begin(bots: 7).Players;
        Assert.Equal(8, players.Select(static p => p.Appearance.Outfit.Character).Distinct().Count());
        Assert.Equal(8, players.Select(static p => p.Appearance.Skin.Mesh).Distinct().Count());
        int[] met = [.. Enumerable.Range(0, 140).Select(static i => BotOutfits.Choose(i, except: 9).Character).Distinct().Order()];
        Assert.Equal(Enumerable.Range(1, 14).Except([9]), met);
    }

    [Theory]
    [InlineData(4), InlineData(8)]
    public void Friends_with_the_same_outfit_have_different_colours(int friends)
    {
        var (scout, other) = (new Outfit(1, CharacterTable.Instance.Get(1).DefaultTextureId), BotOutfits.Choose(0, except: 1));
        Outfit?[] outfits = [.. Enumerable.Range(0, 8).Select(i => i >= friends ? (Outfit?)null : i == 1 ? other : scout)];
        var colours = Enumerable.Range(0, friends).Select(i => OutfitColours.Of(i, outfits)).ToList();
        Assert.Equal([CharacterLook.Of(scout).Colour, CharacterLook.Of(other).Colour], colours[..2]);
        foreach (var (i, colour) in colours.Index().Skip(2))
            Assert.All(colours[..i], earlier => Assert.InRange(Vector3.Distance(earlier, colour), .3f, 2));
        Outfit?[] withBots = [.. outfits, .. Enumerable.Range(0, 8).Select(static i => (Outfit?)BotOutfits.Choose(i, except: 1))];
        Assert.Equal(colours, Enumerable.Range(0, friends).Select(i => OutfitColours.Of(i, withBots)));
    }

    [Fact]
    public void A_player_who_falls_through_the_ground_dies()
    {
        var player = BeginFight(bots: 0);
        player.Mover.Teleport(player.Object.Position with { Y = -5 });
        Assert.True(World.RunUntil(() => !player.IsAlive(), 5));
    }

    [Fact]
    public void Every_outfit_of_every_character_has_a_model()
    {
        foreach (var character in CharacterTable.Instance.All)
            foreach (int texture in character.Textures.Select(static t => t.TextureId).Append(character.DefaultTextureId))
            {
                var look = Resources.Load<CharacterLook>($"Fighter/{character.Id}/{texture}");
                Assert.True(look is { Body.Vertices.Length: > 1000 }, $"{character.Name} can't be seen in texture {texture}");
            }
        Assert.All(GameBalance.BotTextures.SelectMany(static t => t),
            static t => Assert.True(Resources.IsRegistered<CharacterColours>($"Colours/{t}")));
    }

    [Theory]
    [InlineData("7,12", true)]
    [InlineData("7", false)]
    [InlineData("99,1", false)]
    [InlineData("7,-1", false)]
    [InlineData("7,300", false)]
    [InlineData("", false)]
    public void Invalid_outfits_from_other_devices_are_rejected(string text, bool known) =>
        Assert.Equal(known, Outfit.Read(text) is not null);
}
