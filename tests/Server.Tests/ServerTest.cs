using System.Security.Cryptography;
using Content;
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
    public static readonly TimeSpan Timeout = TimeSpan.FromMinutes(1);

    readonly List<IDisposable> clients = [];
    readonly string folder = Directory.CreateTempSubdirectory("zantorix-server-").FullName;

    protected GameServer Server = null!;
    protected ServerOptions Options = null!;

    protected string Folder => folder;

    /// <summary>Before any test loads a table: one that was missing would be missing in all later tests.</summary>
    static ServerTest() => GameContent.Register();

    /// <summary>Changes files or <see cref="Options"/> before the server starts.</summary>
    protected virtual void Configure() { }

    /// <summary>Fills the empty database before the server starts.</summary>
    protected virtual Task FillDatabase(string database) => Task.CompletedTask;

    public async Task InitializeAsync()
    {
        Options = new() { Port = 0, Data = folder, Database = await CreateDatabase(), IsLocal = true };
        Configure();
        await FillDatabase(GameServer.DatabaseOf(Options));
        Server = await GameServer.Start(Options);
    }

    /// <summary>Creates a PostgreSQL database and returns its connection string. Returns an empty one for SQLite.</summary>
    public static async Task<string> CreateDatabase()
    {
        if (Environment.GetEnvironmentVariable("ZANTORIX_TEST_DATABASE") is not { Length: > 0 } server) return "";
        string name = $"zantorix_{Guid.NewGuid():N}";
        await using var connection = new NpgsqlConnection(server);
        await connection.OpenAsync();
        await using var command = new NpgsqlCommand($"CREATE DATABASE {name}", connection);
        await command.ExecuteNonQueryAsync();
        return new NpgsqlConnectionStringBuilder(server) { Database = name, MaxPoolSize = 10 }.ToString();
    }

    public async Task DisposeAsync()
    {
        foreach (var client in clients) client.Dispose();
        await Server.DisposeAsync();
        Directory.Delete(folder, true);
    }

    protected ServiceClient Connect(ServerAddress? address = null)
    {
        var client = new ServiceClient(address ?? Server.Address, Timeout);
        clients.Add(client);
        return client;
    }

    /// <summary>Sends a gift as the operator does, from outside the server process.</summary>
    protected async Task<int> SendGift(long to, string text, int cash, int diamonds)
    {
        await using var data = new Database(GameServer.DatabaseOf(Options));
        return await new Inbox(data, new(data, "")).SendFromOperator(to, text, cash, 0, diamonds);
    }

    protected static ECDsa NewKey() => ECDsa.Create(ECCurve.NamedCurves.nistP256);

    /// <summary>Signs in a new player with this progress, or one with a known key or code.</summary>
    protected async Task<TestPlayer> SignIn(string name = "", int kills = 0, int country = 1, ECDsa? key = null, string code = "")
    {
        key ??= NewKey();
        var client = Connect();
        var player = new TestPlayer(client, key, await client.SignIn(key, begins: true, code));
        if (name != "") await player.Save(("name", name), ("kill", $"{kills}"), ("country", $"{country}"));
        return player;
    }
}
