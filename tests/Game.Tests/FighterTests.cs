using Engine;
using Game.Campaign.Bots;
using Game.Core;
using Game.Core.Tables;
using Game.Player;

namespace Tests;

/// <summary>Who is in a match, and that each can be told from the others.</summary>
public sealed class FighterTests : MatchTest
{
    [Fact]
    public void Nobody_in_a_match_is_dressed_as_another()
    {
        var players = Begin(bots: 7).Players;
        Assert.Equal(8, players.Select(static p => p.PlayerConfig.Outfit.Character).Distinct().Count());
        Assert.Equal(8, players.Select(static p => p.PlayerConfig.Skin.Mesh).Distinct().Count());
        int[] met = [.. Enumerable.Range(0, 140).Select(static i => BotOutfits.Choose(i, besides: 9).Character).Distinct().Order()];
        Assert.Equal(Enumerable.Range(1, 14).Except([9]), met);
    }

    [Fact]
    public void Every_character_has_a_look_in_all_that_he_is_offered_in()
    {
        foreach (var character in PlayerCombinationsHolder.Instance.All)
            foreach (int texture in character.TextureData.Select(static t => t.TextureId).Append(character.DefaultTextureId))
            {
                var look = Resources.Load<FighterLook>($"Fighter/{character.PlayerCombinationId}/{texture}");
                Assert.True(look is { Body.Vertices.Length: > 1000 }, $"{character.Name} can't be seen in texture {texture}");
            }
        Assert.All(DataManager.BotTextures.SelectMany(static t => t),
            static t => Assert.True(Resources.Offers<FighterColours>($"Colours/{t}")));
    }

    [Theory]
    [InlineData("7,12", true)]
    [InlineData("7", false)]
    [InlineData("99,1", false)]
    [InlineData("7,-1", false)]
    [InlineData("7,300", false)]
    [InlineData("", false)]
    public void An_outfit_from_another_device_is_taken_only_when_it_makes_sense(string text, bool known) =>
        Assert.Equal(known, Outfit.Read(text) is not null);
}
