using System.Net;
using System.Net.Sockets;
using Engine;
using Game.Core;
using Game.Core.Messages;
using Game.Core.Saved;
using Network;
using Network.Service;

namespace Game.Services.Server;

/// <summary>Finds rooms through the selected server, and manages the server list.</summary>
sealed class RoomFinder(ServiceConnection connection) : Component, IRooms
{
    const string ThisComputer = "This computer";

    // ---- rooms ----

    public void ConnectInAdvance() => connection.ConnectInAdvance();

    public Task<JoinResult> QuickPlay(RoomOptions options)
    {
        var (from, to) = SkillRange(Skill);
        return RequestRoom(Request(RoomRequestType.Quick, options) with
        {
            Guest = DataManager.Instance!.GameData.PlayerName, From = from, To = to, IsNew = options.IsNew,
        });
    }

    public Task<JoinResult> Create(RoomOptions options) => RequestRoom(Request(RoomRequestType.Open, options));
    public Task<JoinResult> Join(string room) => RequestRoom(new(RoomRequestType.Join, room));
    public Task<JoinResult> JoinOrCreate(string room, RoomOptions options) =>
        RequestRoom(Request(RoomRequestType.JoinOrOpen, options) with { Name = room });

    static RoomRequest Request(RoomRequestType act, RoomOptions options) =>
        new(act, Mode: options.Mode, Skill: Skill, Places: options.Places, IsListed: !options.IsForFriends,
        Properties: new(options.Properties), Protocol: Protocol.Number);

    async Task<JoinResult> RequestRoom(RoomRequest request)
    {
        try
        {
            var values = connection.Server.UpdateGameValues();    // at the same time, to save a round trip
            var access = await connection.Request<RoomAccess>("POST", "/rooms", request);
            await values;
            return new(new RoomClient(await AddressesOf(access.Address), new(access.Room, Protocol.Number), new(access)));
        }
        catch (ServiceException gone) when (gone.Status == HttpStatusCode.NotFound) { return new(null, Terms.RoomGone); }
        catch (ServiceException refused) { return new(null, SelectedServer.TermOf(refused)); }
        catch (SocketException) { return new(null, Terms.NoServer); }
    }

    /// <summary>Addresses at which the room may be reachable, starting with the one that has just responded to HTTPS.</summary>
    async Task<IPEndPoint[]> AddressesOf(string room)
    {
        var server = await connection.Server.Connect();
        var address = ServerAddress.Read(room.StartsWith(':') ? server.Address.Host + room : room)
            ?? throw new ServiceException(null, $"The server returned an invalid room address: {room}");
        var found = await Dns.GetHostAddressesAsync(address.HostName);
        return [.. found.OrderByDescending(a => a.Equals(server.RemoteAddress)).Select(a => new IPEndPoint(a, address.Port))];
    }

    // ---- matchmaking by skill ----

    /// <summary>Average kills per game, at least 1.</summary>
    static int Skill => DataManager.Instance!.GameData is { GamesPlayed: > 0 and var games, Kills: var kills }
        ? Math.Max(1, kills / games) : 1;

    /// <summary>Skill range for matchmaking. Without a range, all players match.</summary>
    internal static (int From, int To) SkillRange(int skill)
    {
        string bands = DataManager.Instance!.Device.GameSettings.RegionCode.Current switch
        {
            CloudRegion.Europe => GameValues.SkillRangesEurope,
            CloudRegion.Usa => GameValues.SkillRangesUsa,
            _ => GameValues.SkillRangesAsia,
        };
        foreach (string band in bands.Split(',', StringSplitOptions.RemoveEmptyEntries))
            if (band.Split('-') is [var low, var high] && int.TryParse(low, out int from) && int.TryParse(high, out int to)
                && skill >= from && skill <= to)
                return (from, to);
        return (1, int.MaxValue);
    }

    // ---- servers ----

    readonly Dictionary<string, int> roundTripTimes = [];

    public IReadOnlyList<Region> Regions { get; private set; } = [];

    public Region? Region
    {
        get => Regions.FirstOrDefault(region => region.Address == (connection.Server.Address?.ToString() ?? ""))
            ?? (Regions.Count > 0 ? Regions[0] : null);
        set
        {
            var address = value is null ? null : ServerAddress.Read(value.Address);
            // an invalid address changes nothing
            if (address is not null || value is not { Address: not "" }) connection.SelectServer(address);
        }
    }

    public async Task<string> Connect(string address)
    {
        if (ServerAddress.Read(address) is not { } server) return Terms.InvalidAddress;
        try
        {
            using var client = new ServiceClient(SelectedServer.WithPinnedKey(server));
            await SelectedServer.Greet(client);
        }
        catch (ServiceException problem)
        {
            string term = SelectedServer.TermOf(problem);
            return term == Terms.NoServer ? Terms.NoAnswer : term;
        }
        connection.SelectServer(server);
        UpdateRegions();
        return "";
    }

    /// <summary>The menu needs the servers as soon as it is created.</summary>
    protected override void OnCreated() => ListRegions();

    protected override void OnStarted()
    {
        GameValues.Changed += UpdateRegions;
        connection.Changed += UpdateRegions;
        UpdateRegions();
    }

    void UpdateRegions()
    {
        ListRegions();
        foreach (var region in Regions) if (region.Address != "" && roundTripTimes.TryAdd(region.Address, 0)) Measure(region.Address);
    }

    void ListRegions()
    {
        var known = GameValues.Regions.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(static entry => entry.Split('=', 2))
            .Where(static entry => entry.Length == 2 && ServerAddress.Read(entry[1]) is not null)
            .Select(static entry => new Region(entry[0].Trim(), ServerAddress.Read(entry[1])!.ToString())).ToList();
        if (connection.Server.Address is { } own && !known.Exists(region => region.Address == own.ToString()))
            known.Add(new(own.Host, own.ToString()));
        known.Sort((a, b) => Time(a).CompareTo(Time(b)));
        known.Add(new(ThisComputer, ""));
        Regions = [.. known.Select(region => region with { Milliseconds = roundTripTimes.GetValueOrDefault(region.Address) })];

        int Time(Region region) => roundTripTimes.GetValueOrDefault(region.Address) is > 0 and var time ? time : int.MaxValue;
    }

    async void Measure(string address)
    {
        try
        {
            roundTripTimes[address] = await RoundTripTime(address);
            ListRegions();
        }
        catch (ServiceException) { }
    }

    /// <summary>
    /// Times the second request, since the first one includes connecting. The result must not include frames, which are long while the
    /// game starts.
    /// </summary>
    static async Task<int> RoundTripTime(string address)
    {
        using var server = new ServiceClient(ServerAddress.Read(address)!);
        await server.Hello().ConfigureAwait(false);
        long began = Environment.TickCount64;
        await server.Hello().ConfigureAwait(false);
        return Math.Max(1, (int)(Environment.TickCount64 - began));
    }

    protected override void OnDestroyed()
    {
        GameValues.Changed -= UpdateRegions;
        connection.Changed -= UpdateRegions;
    }
}
