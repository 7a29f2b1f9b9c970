using System.Text;
using Network.Service;

namespace Tests;

public sealed class LimitTests : ServerTest
{
    /// <summary>Whatever somebody sends, he gets a refusal, and what others have stays as it is.</summary>
    [Fact]
    public async Task Malformed_requests_are_refused_and_change_nothing()
    {
        var (ann, eve) = (await Come("Ann"), await Come("Eve"));
        await ann.Save(("cash", "100"));
        using var web = new HttpClient(new HttpClientHandler { ServerCertificateCustomValidationCallback = (_, _, _, _) => true })
        {
            BaseAddress = new($"https://{Server.Address.Place}"),
            DefaultRequestHeaders = { { "Authorization", $"Bearer {eve.Line.Token}" } },
        };
        string id = new('a', 32), change = "{\"id\":\"" + id + "\",\"computer\":\"" + id + "\",\"since\":1,\"changes\":";
        (string Path, string Body)[] wrong =
        [
            ("/record", ""), ("/record", "null"), ("/record", "{"), ("/record", "[]"), ("/record", "{}"), ("/record", change + "null}"),
            ("/record", change + "{\"cash\":null}}"), ("/record", change + "{\"c'; DROP TABLE record;--\":\"1\"}}"),
            ("/record", change + "{\"cash\":\"" + new string('9', 3000) + "\"}}"), ("/record", new string('x', 100_000)),
            ("/record", change + "{\"name\":\"A\\u0000n\"}}"), ("/rooms", "{\"act\":0,\"mode\":\"\\u0000\"}"),
            ("/friends", "{}"), ("/friends", "{\"name\":5}"), ("/letters/1", "{}"), ("/letters/x", "{\"accept\":true}"),
            ("/events", "null"),
            ("/rooms", "{}"), ("/rooms", "{\"act\":99}"), ("/rooms", "{\"act\":1,\"places\":-1}"),
            ("/rooms", "{\"act\":2,\"name\":\"' OR 1=1 --\"}"),
            ("/sign-in", "{}"), ("/sign-in", "{\"key\":\"!\",\"challenge\":null}"), ("/nothing", "{}"),
        ];
        foreach (var (path, body) in wrong)
        {
            using var answer = await web.PostAsync(path, new StringContent(body, Encoding.UTF8, "application/json"));
            Assert.True((int)answer.StatusCode is >= 400 and < 500, $"{path} {body[..Math.Min(body.Length, 60)]}: {answer.StatusCode}");
        }
        Assert.Equal("100", (await ann.Tell(ann.Change() with { Since = 0 })).Values["cash"]);
        Assert.True((await eve.Save(("cash", "1"))).IsTaken);
    }

    [Fact]
    public async Task What_others_will_see_is_plain_and_short()
    {
        var ann = await Come("<b>the very long name</b>");
        await ann.Line.Tell("POST", "/events",
            new List<GameEvent> { new("Kills", "value", "3"), new("a name: Ann", "", ""), new("Kills", "value", "3") });
        await using var data = new global::Server.Data.Database(global::Server.GameServer.PlaceOf(Options));
        Assert.Equal("<b>the very long", await data.ReadOne<string>("SELECT name FROM player"));
        Assert.Equal([2], await data.Read<long>("SELECT times FROM event"));
    }

    [Fact]
    public async Task New_values_and_news_come_without_a_new_version()
    {
        Assert.Equal("{}", await Line().Values());
        File.WriteAllText(Path.Combine(Folder, "values.json"), "{ \"maxHealth\": 150 }");
        Assert.Equal("{ \"maxHealth\": 150 }", await Line().Values());
    }
}
