using Network.Service;
using Server;
using Server.Data;
using Server.Players;

namespace Tests;

/// <summary>Databases of earlier versions, of later ones, and damaged ones.</summary>
public sealed class DatabaseTests : ServerTest
{
    readonly System.Security.Cryptography.ECDsa ann = NewKey();

    protected override async Task Fill(string place)
    {
        using var text = new StreamReader(GetType().Assembly.GetManifestResourceStream("release-1.sql")!);
        await using var data = new Database(place);
        await data.Write((await text.ReadToEndAsync()).Replace("key:OF-ANN", Accounts.HolderOf(ann.ExportSubjectPublicKeyInfo())));
    }

    [Fact]
    public async Task A_database_of_the_first_release_keeps_everything()
    {
        var player = await Come(key: ann);
        Assert.Equal(538815, player.Number);
        Assert.Equal([("country", "4"), ("gold", "900"), ("kill", "321"), ("name", "Ann"), ("uGn7", "1")],
            (await player.Save()).Values.OrderBy(v => v.Key).Select(v => (v.Key, v.Value)));
        var news = await player.Hear(_ => true);
        Assert.Equal(("Ben", "Cleo"), (Assert.Single(news.Friends).Name, Assert.Single(news.Letters).SenderName));
        Assert.Equal(321, (await player.Line.Ask<RankTable>("GET", "/ranks/world")).Score);
    }

    [Fact]
    public async Task A_database_of_a_newer_release_is_left_alone()
    {
        await using var data = new Database(GameServer.PlaceOf(Options));
        await data.Write("INSERT INTO schemaversions (scriptname, applied) VALUES ('9999-later.sql', CURRENT_TIMESTAMP)");
        var problem = await Assert.ThrowsAsync<InvalidDataException>(data.Prepare);
        Assert.Contains("newer version", problem.Message);
    }
}
