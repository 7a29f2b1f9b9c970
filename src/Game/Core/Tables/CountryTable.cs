
namespace Game.Core.Tables;

/// <summary>A country that players can choose, with typical names for bots, if any.</summary>
public sealed record CountryData(string Country, int CountryId, string CountryFlag, string[] BotNames, string Code = "");

/// <summary>Countries, and bot names from all of them.</summary>
public sealed class CountryTable
{
    /// <summary>Entry for all countries that aren't in the table, including those of later versions.</summary>
    public const int OtherCountry = 31;
    const int MinNames = 20;

    static readonly Lazy<CountryTable> table = new(static () => TableFile.Load("countries", Read));

    public static CountryTable Instance => table.Value;

    Dictionary<int, CountryData> byId = [];

    internal sealed record CountryRow(int Id, string Country, string Names = "", string Code = "");

    public static CountryTable Read(TableText text)
    {
        CountryData[] countries = [.. text.Parse<CountryRow[]>().Select(static r => new CountryData(r.Country, r.Id, $"Flag/{r.Id}",
            r.Names.Split(' ', StringSplitOptions.RemoveEmptyEntries), r.Code))];
        foreach (var country in countries)
            text.Require(country.BotNames.Length == 0
                || country.BotNames.Distinct().Count() is >= MinNames and var count && count == country.BotNames.Length,
                $"needs {MinNames} names or more for {country.Country}, none of them twice");
        var result = new CountryTable
        {
            byId = text.Index(countries, "country", static c => c.CountryId),
            AllBotNames = [.. countries.SelectMany(static c => c.BotNames)],
        };
        text.Require(result.byId.ContainsKey(OtherCountry), $"has no country {OtherCountry}, which stands for all others");
        return result;
    }

    public IReadOnlyCollection<CountryData> All => byId.Values;

    /// <summary>All bot names.</summary>
    public string[] AllBotNames { get; private init; } = [];

    /// <summary>Id for a two-letter country code.</summary>
    public int IdOf(string code) => byId.Values.FirstOrDefault(country => country.Code == code && code != "")?.CountryId ?? OtherCountry;

    public bool Contains(int countryId) => byId.ContainsKey(countryId);

    /// <summary>A country, or "Other country" if the id is unknown.</summary>
    public CountryData Get(int countryId) => byId.GetValueOrDefault(countryId, byId[OtherCountry]);
}
