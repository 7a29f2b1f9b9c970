using System.Security.Cryptography;
using Network.Service;
using Npgsql;
using Server;
using Server.Data;
using Server.Social;

// Each test has its own server, so running many at once isn't faster.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Tests;

/// <summary>
/// Base class for tests with a server of their own. It uses a SQLite file, or a new database on the PostgreSQL server in
/// <c>ZANTORIX_TEST_DATABASE</c>.
/// </summary>
public abstract class ServerTest : IAsyncLifetime
{
    /// <summary>Timeout for busy machines.</summary>
    public static readonly TimeSpan Patience = TimeSpan.FromMinutes(1);

    readonly List<IDisposable> lines = [];
    readonly string folder = Directory.CreateTempSubdirectory("zantorix-server-").FullName;

    protected GameServer Server = null!;
    protected ServerOptions Options = null!;

    protected string Folder => folder;

    /// <summary>Changes files or <see cref="Options"/> before the server starts.</summary>
    protected virtual void Prepare() { }

    /// <summary>Fills the empty database before the server starts.</summary>
    protected virtual Task Fill(string place) => Task.CompletedTask;

    public async Task InitializeAsync()
    {
        Options = new() { Port = 0, Data = folder, Database = await MakeDatabase(), IsLocal = true };
        Prepare();
        await Fill(GameServer.DatabaseOf(Options));
        Server = await GameServer.Start(Options);
    }

    public static async Task<string> MakeDatabase()
    {
        if (Environment.GetEnvironmentVariable("ZANTORIX_TEST_DATABASE") is not { Length: > 0 } place) return "";
        string name = $"zantorix_{Guid.NewGuid():N}";
        await using var connection = new NpgsqlConnection(place);
        await connection.OpenAsync();
        await using var command = new NpgsqlCommand($"CREATE DATABASE {name}", connection);
        await command.ExecuteNonQueryAsync();
        return new NpgsqlConnectionStringBuilder(place) { Database = name, MaxPoolSize = 10 }.ToString();
    }

    public async Task DisposeAsync()
    {
        foreach (var line in lines) line.Dispose();
        await Server.DisposeAsync();
        Directory.Delete(folder, true);
    }

    protected ServiceClient Line(ServerAddress? address = null)
    {
        var line = new ServiceClient(address ?? Server.Address, Patience);
        lines.Add(line);
        return line;
    }

    /// <summary>Sends a gift as the operator does, from outside the server process.</summary>
    protected async Task<int> Give(long to, string text, int cash, int diamonds)
    {
        await using var data = new Database(GameServer.DatabaseOf(Options));
        return await new Inbox(data, new(data, "")).SendFromOperator(to, text, cash, 0, diamonds);
    }

    protected static ECDsa NewKey() => ECDsa.Create(ECCurve.NamedCurves.nistP256);

    /// <summary>Creates a signed-in player with this progress.</summary>
    protected async Task<TestPlayer> Come(string name = "", int kills = 0, int country = 1, ECDsa? key = null, string code = "")
    {
        var (line, mine) = (Line(), key ?? NewKey());
        var player = new TestPlayer(line, mine, await line.SignIn(mine, true, code));
        if (name != "") await player.Save(("name", name), ("kill", $"{kills}"), ("country", $"{country}"));
        return player;
    }

}

/// <summary>A player on one of their devices.</summary>
public sealed class TestPlayer(ServiceClient line, ECDsa key, SignedIn player)
{
    readonly string device = Guid.NewGuid().ToString("N")[..10];
    long choices;

    public ServiceClient Line => line;
    public ECDsa Key => key;
    public string Id => player.Player;
    public long Number => player.Number;

    /// <summary>Sends this device's totals and the player's choices. Returns all progress of the player.</summary>
    public async Task<Progress> Save(params (string Key, string Value)[] values) => await Send(values.ToDictionary(
        v => v.Key is "name" or "country" ? v.Key : $"{v.Key}+{device}",
        v => v.Key is "name" or "country" ? new ProgressEntry(++choices, v.Value) : new(long.Parse(v.Value))));

    public async Task<Progress> Send(Dictionary<string, ProgressEntry> entries) =>
        new() { Entries = (await line.Ask<ProgressAnswer>("POST", "/progress", entries)).Entries };

    /// <summary>Waits for the first news that match a condition.</summary>
    public async Task<News> Hear(Predicate<News> awaited)
    {
        using var late = new CancellationTokenSource(ServerTest.Patience);
        await foreach (var news in line.Listen(late.Token)) if (awaited(news)) return news;
        throw new Xunit.Sdk.XunitException("The line ended.");
    }
}
