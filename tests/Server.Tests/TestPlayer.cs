using System.Security.Cryptography;
using Network.Service;

namespace Tests;

/// <summary>A player on one of their devices.</summary>
public sealed class TestPlayer(ServiceClient client, ECDsa key, SignedIn player)
{
    readonly string device = Guid.NewGuid().ToString("N")[..10];
    long choices;

    public ServiceClient Client => client;
    public ECDsa Key => key;
    public string Id => player.Player;
    public long Number => player.Number;

    /// <summary>Sends this device's totals and the player's choices. Returns all progress of the player.</summary>
    public async Task<Progress> Save(params (string Key, string Value)[] values) => await Send(values.ToDictionary(
        v => v.Key is "name" or "country" ? v.Key : $"{v.Key}+{device}",
        v => v.Key is "name" or "country" ? new ProgressEntry(++choices, v.Value) : new(long.Parse(v.Value))));

    public async Task<Progress> Send(Dictionary<string, ProgressEntry> entries) =>
        new() { Entries = (await client.Request<ProgressAnswer>("POST", "/progress", entries)).Entries };

    /// <summary>Waits for the first news that match a condition.</summary>
    public async Task<News> WaitForNews(Predicate<News> condition)
    {
        using var timeout = new CancellationTokenSource(ServerTest.Timeout);
        await foreach (var news in client.StreamNews(timeout.Token)) if (condition(news)) return news;
        throw new Xunit.Sdk.XunitException("The news stream has ended.");
    }
}
