/*
 * Runs clients against a live server on loopback and checks that it refuses what exceeds its
 * limits or is malformed, yet goes on serving everyone else. Most tests follow one path: sign in,
 * use up an allowance or send something wrong, expect an error with a certain status, then send an
 * ordinary request to show that nothing else suffered. Two tests read the results from the
 * server's database or exercise its Values object directly. The base class supplies the server,
 * its Options and Folder, and the helpers that connect and sign in.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Microsoft.Extensions.Logging.Abstractions;
using Network.Service;

namespace Tests;

public sealed class LimitTests : ServerTest
{
    /// <summary>
    /// The tests count against these numbers: of 100 connections from one address at least 100 - 20
    /// = 80 must be closed, and the sixth new account must be refused.
    /// </summary>
    protected override void Configure() => (Options.Connections, Options.Accounts) = (20, 5);

    [Fact]
    public async Task The_connection_limit_applies_to_each_address()
    {
        var server = new IPEndPoint(IPAddress.Loopback, Server.Address.Port);
        var sockets = new List<Socket>();
        for (int i = 0; i < 100; i++)
        {
            var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
            sockets.Add(socket);
            // Gives the sockets a loopback address that differs from the one other clients use, so
            // that they fill a separate allowance. Port 0 lets the system choose a free port for
            // each.
            socket.Bind(new IPEndPoint(IPAddress.Parse("127.0.0.9"), 0));
            try { await socket.ConnectAsync(server); }
            catch (SocketException) { }                           // closed immediately
        }
        // The server sends nothing before a TLS handshake, so a readable connection is a closed one.
        for (var end = DateTime.UtcNow + Timeout; sockets.Count(static s => !s.Connected || s.Poll(0, SelectMode.SelectRead)) < 80;)
        {
            // Connections are closed some time after they were accepted, so the count is repeated
            // until 80 sockets are refused or closed.
            Assert.True(DateTime.UtcNow < end, "Too many connections stay open.");
            await Task.Delay(20);
        }
        // The sockets are disposed after this request, so the server can't have freed their
        // places. The request succeeds only if other addresses have an allowance of their own.
        Assert.Equal(Limits.Version, (await Connect().Hello()).Version);
        foreach (var socket in sockets) socket.Dispose();
    }

    [Fact]
    public async Task New_accounts_from_one_address_are_limited_and_old_ones_still_sign_in()
    {
        var ann = await SignIn("Ann");
        // Starts at 1 because Ann's account is the first of the five.
        for (int i = 1; i < 5; i++) await SignIn();
        var refused = await Assert.ThrowsAsync<ServiceException>(() => SignIn());
        Assert.Equal(HttpStatusCode.TooManyRequests, refused.Status);
        // A missing retry time fails here too, since a comparison with null is false.
        Assert.True(refused.RetryAfter > TimeSpan.FromMinutes(1));
        // A known key leads to the existing account, so the used-up allowance doesn't matter.
        Assert.Equal(ann.Id, (await SignIn(key: ann.Key)).Id);
    }

    /// <summary>The curve's number is unknown to every library.</summary>
    [Fact]
    public async Task A_key_on_an_unknown_curve_is_refused()
    {
        var client = Connect();
        using var known = NewKey();
        byte[] key = known.ExportSubjectPublicKeyInfo(), curve = [0x2a, 0x86, 0x48, 0xce, 0x3d, 0x03, 0x01, 0x07];
        // Changes the last of the eight bytes where they occur in the exported key. The key must
        // contain them: with an index of -1, this would overwrite byte 6 instead.
        key[key.AsSpan().IndexOf(curve) + curve.Length - 1] = 0x63;
        var request = new SignIn(key, (await client.Hello()).Challenge, new byte[64], Begins: true);
        var refused = await Assert.ThrowsAsync<ServiceException>(() => client.Request<SignedIn>("POST", "/sign-in", request));
        // The unreadable key must end as an ordinary refusal, not as a server error.
        Assert.Equal(HttpStatusCode.Unauthorized, refused.Status);
    }

    [Fact]
    public async Task Too_many_friend_requests_get_a_retry_time()
    {
        var ann = await SignIn("Ann");
        // Nobody is called Bert, but requests that find no player use up the allowance as well.
        // The 21st is refused.
        for (int i = 0; i < 20; i++) await ann.Client.Request<FriendRequestResult>("POST", "/friends", new FriendName("Bert"));
        var refused = await Assert.ThrowsAsync<ServiceException>(() => ann.Client.Request("POST", "/friends", new FriendName("Bert")));
        Assert.Equal(HttpStatusCode.TooManyRequests, refused.Status);
        Assert.InRange(refused.RetryAfter!.Value.TotalSeconds, 1, 10);
        // Another request of the same player still works, so the limit doesn't lock her out of the
        // service.
        Assert.NotNull(await ann.Client.Request<RankTable>("GET", "/ranks/friends"));
    }

    [Fact]
    public async Task A_player_keeps_the_newest_three_news_streams()
    {
        var ann = await SignIn("Ann");
        var streams = new List<Task>();
        for (int i = 0; i < 5; i++)
        {
            // Completed by the first news of this stream. Waiting for it before the next stream
            // opens fixes the order; otherwise it would be undecided which streams are the oldest.
            var first = new TaskCompletionSource();
            streams.Add(Task.Run(async () =>
            {
                // Later news calls this again, which TrySetResult tolerates and SetResult would
                // not.
                await foreach (var _ in ann.Client.StreamNews(default)) first.TrySetResult();
            }));
            await first.Task.WaitAsync(Timeout);
        }
        // With five streams and three kept, streams 0 and 1 end. They must end without an
        // exception, which WhenAll would pass on.
        await Task.WhenAll(streams[0], streams[1]).WaitAsync(Timeout);
        Assert.All(streams[2..], static stream => Assert.False(stream.IsCompleted));
    }

    /// <summary>The server is silent for up to 15 seconds, like a connection that was lost during sleep.</summary>
    [Fact]
    public async Task A_silent_news_stream_ends_so_that_the_game_reconnects()
    {
        // One second is far below the server's pause, so the client gives up before the next sign
        // of life.
        using var client = new ServiceClient(Server.Address) { LongestSilence = TimeSpan.FromSeconds(1) };
        await client.SignIn(NewKey(), begins: true);
        await Assert.ThrowsAsync<ServiceException>(async () => { await foreach (var _ in client.StreamNews(default)) { } });
    }

    /// <summary>Malformed requests get an error and change no data.</summary>
    [Fact]
    public async Task Malformed_requests_are_rejected_and_change_nothing()
    {
        var (ann, eve) = (await SignIn("Ann"), await SignIn("Eve"));
        await ann.Save(("cash", "100"));
        // A plain HttpClient can send any text as a body, which the typed requests of
        // ServiceClient can't.
        using var web = new HttpClient(new HttpClientHandler { ServerCertificateCustomValidationCallback = (_, _, _, _) => true })
        {
            BaseAddress = new($"https://{Server.Address.Authority}"),
            // Otherwise the server may close the connection while the client is still sending a body that is too long.
            DefaultRequestHeaders = { { "Authorization", $"Bearer {eve.Client.Token}" }, { "Expect", "100-continue" } },
        };
        (string Path, string Body)[] wrong =
        [
            ("/progress", ""), ("/progress", "null"), ("/progress", "{"), ("/progress", "[]"), ("/progress", "{\"cash+a\":null}"),
            ("/progress", "{\"cash+a\":{\"r\":-1}}"), ("/progress", "{\"cash+a\":{\"r\":1000000000001}}"),
                ("/progress", "{\"mine\":{\"r\":1}}"),
            ("/progress", "{\"gold+'; DROP TABLE progress;--\":{\"r\":1}}"), ("/progress", new string('x', 300_000)),
            ("/progress", "{\"name\":{\"r\":1,\"t\":\"A\\u0000n\"}}"), ("/friends", new string('x', 100_000)),
                ("/rooms", "{\"act\":0,\"mode\":\"\\u0000\"}"),
            ("/friends", "{}"), ("/friends", "{\"name\":5}"), ("/letters/1", "{}"), ("/letters/x", "{\"accept\":true}"),
            ("/events", "null"), ("/friends", "{\"name\":\"\\ud800\"}"), ("/rooms", "{\"act\":1,\"mode\":\"\\ud800\"}"),
            ("/rooms", "{}"), ("/rooms", "{\"act\":99}"), ("/rooms", "{\"act\":1,\"places\":-1}"),
            ("/rooms", "{\"act\":2,\"name\":\"' OR 1=1 --\"}"),
            ("/sign-in", "{}"), ("/sign-in", "{\"key\":\"!\",\"challenge\":null}"), ("/nothing", "{}"),
        ];
        foreach (var (path, body) in wrong)
        {
            using var answer = await web.PostAsync(path, new StringContent(body, Encoding.UTF8, "application/json"));
            // A status of 500 or more would mean that the input caused a failure inside the
            // server. The message shows at most 60 characters of the body, because some have
            // 100,000 or more.
            Assert.True((int)answer.StatusCode is >= 400 and < 500, $"{path} {body[..Math.Min(body.Length, 60)]}: {answer.StatusCode}");
        }
        Assert.Equal(100, (await ann.Save()).Sums()["cash"]);
        // Eve sent the wrong requests. A sum of exactly 1 shows that none of their amounts was
        // added to her progress.
        Assert.Equal(1, (await eve.Save(("cash", "1"))).Sums()["cash"]);
    }

    [Fact]
    public async Task Public_text_is_sanitized_and_shortened()
    {
        var ann = await SignIn("<b>the very long name</b>");
        await ann.Client.Request("POST", "/events",
            new List<GameEvent> { new("Kills", "value", "3"), null!, new("a name: Ann", "", ""), new("Kills", "value", "3") });
        await using var data = new global::Server.Data.Database(global::Server.GameServer.DatabaseOf(Options));
        // The first 16 characters remain. The tag is kept as plain text.
        Assert.Equal("<b>the very long", await data.ReadOne<string>("SELECT name FROM player"));
        // The null entry and the one with a name in it leave no row, and the two equal events
        // share one row that counts 2.
        Assert.Equal([2], await data.Read<long>("SELECT times FROM event"));
    }

    /// <summary>Otherwise players who start a match at that moment would have different rules.</summary>
    [Fact]
    public void All_requests_get_changed_values_at_once()
    {
        string file = Path.Combine(Folder, "values.json");
        var values = new global::Server.Values(file, NullLogger<global::Server.GameServer>.Instance);
        for (int health = 1; health <= 100; health++)
        {
            string text = $$"""{ "maxHealth": {{health}} }""";
            File.WriteAllText(file, text);
            // Writes in quick succession could get the same file time. One day per round makes
            // every change visible in it.
            File.SetLastWriteTimeUtc(file, DateTime.UnixEpoch.AddDays(health));
            var answers = new string[4];
            // Four readers ask at the same moment. One that arrives while another loads the file
            // must not get the previous text.
            Parallel.For(0, answers.Length, i => answers[i] = values.Text);
            Assert.All(answers, answer => Assert.Equal(text, answer));
        }
    }

    [Fact]
    public async Task Changed_values_and_news_apply_without_a_restart()
    {
        Assert.Equal("{}", await Connect().Values());
        File.WriteAllText(Path.Combine(Folder, "values.json"), "{ \"maxHealth\": 150 }");
        Assert.Equal("{ \"maxHealth\": 150 }", await Connect().Values());
        // A comma is missing here. Text that can't be used leaves the last good values in force,
        // as do the repeated name and the half character below.
        File.WriteAllText(Path.Combine(Folder, "values.json"), "{ \"maxHealth\": 150\n \"maxSmoke\": 9 }");
        Assert.Equal("{ \"maxHealth\": 150 }", await Connect().Values());
        File.WriteAllText(Path.Combine(Folder, "values.json"), "{ \"maxHealth\": 160, \"maxHealth\": 170 }");
        Assert.Equal("{ \"maxHealth\": 150 }", await Connect().Values());
        File.WriteAllText(Path.Combine(Folder, "values.json"), "{ \"feedPage1Links\": \"half an emoji: \\ud83c\" }");
        Assert.Equal("{ \"maxHealth\": 150 }", await Connect().Values());
        // Valid JSON of 3,000,002 characters, so its length is what makes the request fail. Here
        // the client gets an error instead of the last good values.
        File.WriteAllText(Path.Combine(Folder, "values.json"), $"{{{new string(' ', 3_000_000)}}}");
        await Assert.ThrowsAsync<ServiceException>(() => Connect().Values());
    }
}
