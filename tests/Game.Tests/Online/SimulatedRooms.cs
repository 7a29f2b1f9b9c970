using Game.Services;

namespace Tests;

/// <summary>Online rooms with a single one, in which the friend waits.</summary>
sealed class SimulatedRooms(SimulatedNetwork network) : IRooms
{
    /// <summary>Completes when the server answers.</summary>
    public Task Answer { get; set; } = Task.CompletedTask;

    /// <summary>Error of all requests, or empty.</summary>
    public string Problem { get; set; } = "";

    public IReadOnlyList<Region> Regions { get; set; } = [new("Home", "192.0.2.1"), new("Away", "192.0.2.2")];
    public Region? Region { get; set; }
    public Task<string> Connect(string address) => Task.FromResult("");
    public void ConnectInAdvance() { }

    public async Task<JoinResult> QuickPlay(RoomOptions options)
    {
        await Answer;
        return Problem == "" ? new(network.Join()) : new(null, Problem);
    }

    public Task<JoinResult> Create(RoomOptions options) => QuickPlay(options);
    public Task<JoinResult> Join(string room) => QuickPlay(new("", new Dictionary<string, string>()));
    public Task<JoinResult> JoinOrCreate(string room, RoomOptions options) => QuickPlay(options);
}
