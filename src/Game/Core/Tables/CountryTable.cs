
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
}
