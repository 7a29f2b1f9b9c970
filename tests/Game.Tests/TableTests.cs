using Content;
using Engine;
using Game.Core.Tables;

namespace Tests;

/// <summary>The tables as designers edit them.</summary>
public sealed class TableTests : GameTest
{
    static TableTests() => GameContent.Offer();

    [Fact]
    public void All_tables_load_and_fit_each_other()
    {
        var weapons = WeaponUpgradeDataHolder.Instance;
        Assert.Equal(50, LevelDataHolder.Instance.Highest);
        Assert.True(MissionsDataHolder.Instance.All.Count >= 20 && CountryDataHolder.Instance.All.Count >= 30 && CrateDataHolder.Instance.All.Count >= 4);
        Assert.Equal(14, PlayerCombinationsHolder.Instance.All.Count);
        Assert.All(weapons.All, w => Assert.True(w.FireSound == "" || Resources.Offers<Engine.Sound.SoundClip>(w.FireSound), $"{w.Name} has no sound {w.FireSound}"));
        Assert.All(weapons.All, w => Assert.InRange(w.FixedLevel, 0, 50));
        string[] terms = [.. Texts.Instance.Terms];
        Assert.All(PlayerCombinationsHolder.Instance.All.SelectMany(c => c.Functions), f => Assert.Contains(f.Description, terms));
        Assert.All(Enum.GetNames<DescriptionEnum>(), d => Assert.Contains(d, terms));
    }

    /// <summary>The tutorial hands out exactly what its next step costs.</summary>
    [Fact]
    public void The_tutorial_can_be_finished()
    {
        var first = WeaponUpgradeDataHolder.Instance.GetWeaponUpgradeDataOf(4).Upgrades[0];
        Assert.True(first is { Price: <= 200, Minutes: 0 });
        Assert.True(LevelDataHolder.Instance.GetLevelRewards(1).Gold >= 50);
        Assert.True(LevelDataHolder.Instance.GetRequiredXP(1) <= 320);
    }

    [Theory]
    [InlineData("""{ "kinds": {}, "weapons": [{ "id": 1, "name": "Odd", "kind": "Rifle", "damage": 1, "level": 1, "sound": "" }] }""", "no kind Rifle")]
    [InlineData("""{ "kinds": { "Rifle": { "class": "", "reload": 0, "range": 1, "impact": 1, "clip": 1, "supply": 1, "spread": [0, 0], "fire": 1 } }, "weapons": [{ "id": 1, "name": "Odd", "kind": "Rifle", "damage": 1, "level": 1, "sound": "" }] }""", "weapon 1 (\"Odd\") no reload time")]
    [InlineData("""{ "kinds": { "Rifle": { "class": "", "reload": 1, "range": 1, "impact": 1, "speed": 1 } }, "weapons": [] }""", "speed")]
    [InlineData("""{ "kinds": """, "line")]
    public void A_mistake_in_a_table_is_named_with_its_file_and_place(string json, string expected)
    {
        var wrong = Assert.Throws<TableException>(() => WeaponUpgradeDataHolder.Parse(json));
        Assert.Contains("weapons.json", wrong.Message);
        Assert.Contains(expected, wrong.Message);
    }

    [Fact]
    public void Texts_switch_their_language_and_take_numbers_and_names()
    {
        Assert.Equal("Kill 3 with Vesper", Texts.Of("KillWithGun", new(3, 0)));
        Texts.Language = "Deutsch";
        Assert.Equal("Besiege 3 mit Vesper", Texts.Of("KillWithGun", new(3, 0)));
        Assert.Equal(Texts.Instance.In("English", "LPT3"), Texts.Of("LPT3"));          // a gap in the second language
        Assert.Equal("no such term", Texts.Of("no such term"));
    }

    [Fact]
    public void Names_are_drawn_once_and_never_run_out()
    {
        var names = CountryDataHolder.Instance.RandomPlayerNamesList("Norwick", 60, new Random(1));
        Assert.Equal(60, names.Distinct().Count());
        Assert.Empty(CountryDataHolder.Instance.RandomPlayerNamesList("Nowhere", 5, new Random(1)));
        Assert.Equal(1, CountryDataHolder.Instance.GetCountryIdByName("Nowhere"));
    }
}
