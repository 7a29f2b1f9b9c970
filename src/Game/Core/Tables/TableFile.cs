using System.Text.Json;
using System.Text.Json.Serialization;
using Engine;

namespace Game.Core.Tables;

/// <summary>A table's text as content offers it, under the table's name.</summary>
public sealed record TableText(string File, string Json);

/// <summary>Reads tables that designers edit: comments and trailing commas are fine, unknown or missing fields are not.</summary>
public static class TableFile
{
    static readonly JsonSerializerOptions options = new(JsonSerializerDefaults.Web)
    {
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        Converters = { new JsonStringEnumConverter() },
    };

    public static T Read<T>(string table)
    {
        var text = Resources.Load<TableText>(table) ?? throw new TableException(table, "is missing");
        return Parse<T>(text);
    }

    public static T Parse<T>(TableText text)
    {
        try { return JsonSerializer.Deserialize<T>(text.Json, options) ?? throw new TableException(text.File, "is empty"); }
        catch (JsonException wrong) { throw new TableException(text.File, $"can't be read at {wrong.Path}, line {wrong.LineNumber + 1}: {wrong.Message}"); }
    }
}

/// <summary>A sentence that names the file and the row.</summary>
public sealed class TableException(string file, string problem) : Exception($"{file} {problem}.");
