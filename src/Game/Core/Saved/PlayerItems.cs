namespace Game.Core.Saved;

/// <summary>A character that the player owns, and what it wears.</summary>
public sealed class PlayerItemData
{
    public byte ItemId { get; set; }
    public bool IsEquipped { get; set; }
    public byte EquippedTextureId { get; set; }
}

/// <summary>All characters and textures of the player.</summary>
public sealed class PlayerItemDataContainer
{
    public List<PlayerItemData> UnlockedPlayerItems { get; set; } = [.. Enumerable.Range(1, 3).Select(i => new PlayerItemData { ItemId = (byte)i, EquippedTextureId = (byte)i })];
    public List<byte> UnlockedTextures { get; set; } = [.. Enumerable.Range(1, 14).Select(i => (byte)i)];

    /// <summary>id:equipped:texture for each character, then the textures.</summary>
    public string ToText() =>
        string.Join(',', UnlockedPlayerItems.Select(i => $"{i.ItemId}:{(i.IsEquipped ? 1 : 0)}:{i.EquippedTextureId}")) + ";" + string.Join('-', UnlockedTextures);

    /// <summary>Null when the text makes no sense.</summary>
    public static PlayerItemDataContainer? FromText(string text)
    {
        string[] parts = text.Split(';');
        if (parts.Length != 2) return null;
        var read = new PlayerItemDataContainer { UnlockedPlayerItems = [], UnlockedTextures = [] };
        foreach (string item in parts[0].Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            string[] fields = item.Split(':');
            if (fields.Length != 3 || !byte.TryParse(fields[0], out byte id) || !byte.TryParse(fields[2], out byte texture)) return null;
            read.UnlockedPlayerItems.Add(new() { ItemId = id, IsEquipped = fields[1] == "1", EquippedTextureId = texture });
        }
        foreach (string texture in parts[1].Split('-', StringSplitOptions.RemoveEmptyEntries))
        {
            if (!byte.TryParse(texture, out byte id)) return null;
            if (!read.UnlockedTextures.Contains(id)) read.UnlockedTextures.Add(id);
        }
        return read;
    }
}

/// <summary>The missions that were completed, with the stars earned.</summary>
public sealed class CompletedMissionsList
{
    public List<CompletedMission> Missions { get; set; } = [];

    public int Count => Missions.Count;
    public bool Contains(int missionId) => Missions.Exists(m => m.Key == missionId);
    public int this[int missionId] => Missions.Find(m => m.Key == missionId)?.Value ?? 0;

    public void AddOrUpdate(int missionId, int stars)
    {
        int at = Missions.FindIndex(m => m.Key == missionId);
        if (at < 0) Missions.Add(new(missionId, stars)); else Missions[at] = new(missionId, stars);
    }

    public string ToText() => string.Join(',', Missions.Select(m => $"{m.Key}-{m.Value}"));

    /// <summary>Null when the text makes no sense; of one mission told twice, the first counts.</summary>
    public static CompletedMissionsList? FromText(string text)
    {
        var read = new CompletedMissionsList();
        foreach (string mission in text.Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            if (mission.Split('-') is not [var key, var stars] || !int.TryParse(key, out int id) || !int.TryParse(stars, out int earned)) return null;
            if (!read.Contains(id)) read.AddOrUpdate(id, earned);
        }
        return read;
    }
}

public sealed record CompletedMission(int Key, int Value);
