using Engine;

namespace Game.Core.Tables;

/// <summary>A country that players can choose, with typical names for bots.</summary>
public sealed record CountryData(string Country, int CountryId, string CountryFlag, string[] BotNames, string Code = "")
{
    public static readonly CountryData None = new("", 0, "", []);
}

/// <summary>Countries, and bot names from all of them.</summary>
public sealed class CountryTable
{
    /// <summary>Country of players who haven't chosen one.</summary>
    public const int DefaultCountry = 1;
    const int MinNames = 20;

    static readonly Lazy<CountryTable> table = new(static () => TableFile.Load("countries", Read));

    public static CountryTable Instance => table.Value;

    Dictionary<int, CountryData> byId = [];
    Dictionary<string, CountryData> byName = [];

    sealed record Row(int Id, string Country, string Names, string Code = "");

    public static CountryTable Read(TableText text)
    {
        CountryData[] countries = [.. text.Parse<Row[]>().Select(static r => new CountryData(r.Country, r.Id, $"Flag/{r.Id}",
            r.Names.Split(' ', StringSplitOptions.RemoveEmptyEntries), r.Code))];
        foreach (var country in countries)
            text.Require(country.BotNames.Distinct().Count() is >= MinNames and var count && count == country.BotNames.Length,
                $"needs {MinNames} names or more for {country.Country}, none of them twice");
        var result = new CountryTable
        {
            byId = text.Index(countries, "country", static c => c.CountryId),
            byName = text.Index(countries, "country", static c => c.Country),
            AllBotNames = [.. countries.SelectMany(static c => c.BotNames)],
        };
        text.Require(result.byId.ContainsKey(DefaultCountry), $"has no country {DefaultCountry}, the default");
        return result;
    }

    public IReadOnlyCollection<CountryData> All => byId.Values;

    /// <summary>All bot names.</summary>
    public string[] AllBotNames { get; private init; } = [];

    /// <summary>Id for a two-letter country code, or the default country if it is unknown.</summary>
    public int IdOf(string code) => byId.Values.FirstOrDefault(country => country.Code == code)?.CountryId ?? DefaultCountry;

    public string GetCountryNameById(int countryId) => byId.GetValueOrDefault(countryId, CountryData.None).Country;
    public int GetCountryIdByName(string countryName) => byName.TryGetValue(countryName, out var row) ? row.CountryId : DefaultCountry;

    /// <summary>Different names from a country, filled up with numbered ones if there are too few.</summary>
    public List<string> RandomNames(string country, int playerCount)
    {
        string[] names = [.. byName.GetValueOrDefault(country, CountryData.None).BotNames];
        if (names.Length == 0) return [];
        World.Current.Random.Shuffle(names);
        var drawn = new List<string>(playerCount);
        for (int i = 0; i < playerCount; i++) drawn.Add(i < names.Length ? names[i] : $"{names[i % names.Length]} {i / names.Length + 1}");
        return drawn;
    }
}
