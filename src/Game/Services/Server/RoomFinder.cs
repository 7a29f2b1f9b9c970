using System.Net;
using System.Net.Sockets;
using Engine;
using Game.Core;
using Game.Core.Participants;
using Game.Core.Saved;
using Network;
using Network.Service;

namespace Game.Services.Server;

/// <summary>Finds rooms through the selected server, and manages the server list.</summary>
sealed class RoomFinder(ServiceConnection link) : Component, IRooms
{
    const string ThisComputer = "This computer";

    public bool IsAvailable => link.State != AccountState.NotAvailable;
    public string Problem => link.Problem;

    // ---- rooms ----

    public void Prepare() => link.Prepare();

    public Task<JoinResult> QuickPlay(RoomOptions wish)
    {
        var (from, to) = Band(Skill);
        return Enter(Request(RoomAct.Quick, wish) with { Guest = DataManager.Instance!.Gamedata.PlayerName, From = from, To = to });
    }

    public Task<JoinResult> Open(RoomOptions wish) => Enter(Request(RoomAct.Open, wish));
    public Task<JoinResult> Join(string room) => Enter(new(RoomAct.Join, room));
    public Task<JoinResult> JoinOrOpen(string room, RoomOptions wish) => Enter(Request(RoomAct.JoinOrOpen, wish) with { Name = room });

    static RoomRequest Request(RoomAct act, RoomOptions wish) =>
        new(act, Mode: wish.Mode, Skill: Skill, Places: wish.Places, IsListed: !wish.IsForFriends,
        Properties: new(wish.Properties), Protocol: Protocol.Number);

    async Task<JoinResult> Enter(RoomRequest request)
    {
        try
        {
            var entrance = await link.Ask<RoomAccess>("POST", "/rooms", request);
            ServiceConnection.RememberToPrepare();
            return new(new RoomClient(await AddressesOf(entrance.Address), new(entrance.Room, Protocol.Number), new(entrance)));
        }
        catch (ServiceException gone) when (gone.Status == HttpStatusCode.NotFound) { return new(null, Terms.RoomGone); }
        catch (ServiceException refused) { return new(null, ServiceConnection.TermOf(refused)); }
        catch (SocketException) { return new(null, Terms.NoServer); }
    }

    /// <summary>Addresses at which the room may be reachable, starting with the one that has just responded to HTTPS.</summary>
    async Task<IPEndPoint[]> AddressesOf(string room)
    {
        var server = await link.Reach();
        var place = ServerAddress.Read(room.StartsWith(':') ? server.Address.Host + room : room)
            ?? throw new ServiceException(null, $"The server gives a room's address as {room}.");
        var found = await Dns.GetHostAddressesAsync(place.HostName);
        return [.. found.OrderByDescending(a => a.Equals(server.Reached)).Select(a => new IPEndPoint(a, place.Port))];
    }

    // ---- matchmaking by skill ----

    /// <summary>Average kills per game, at least 1.</summary>
    static int Skill => DataManager.Instance!.Gamedata is { GamesPlayed: > 0 and var games, Kills: var kills }
        ? Math.Max(1, kills / games) : 1;

    /// <summary>Skill range for matchmaking. Without a range, all players match.</summary>
    internal static (int From, int To) Band(int skill)
    {
        string bands = DataManager.Instance!.Device.GameSettings.RegionCode.Current switch
        {
            CloudRegion.Europe => GameValues.KillRoundsRatioToDistributePlayersEurope,
            CloudRegion.Usa => GameValues.KillRoundsRatioToDistributePlayersUsa,
            _ => GameValues.KillRoundsRatioToDistributePlayersAsia,
        };
        foreach (string band in bands.Split(',', StringSplitOptions.RemoveEmptyEntries))
            if (band.Split('-') is [var low, var high] && int.TryParse(low, out int from) && int.TryParse(high, out int to)
                && skill >= from && skill <= to)
                return (from, to);
        return (1, int.MaxValue);
    }

    // ---- servers ----

    readonly Dictionary<string, int> measured = [];

    public IReadOnlyList<Region> Regions { get; private set; } = [];

    public Region? Region
    {
        get => Regions.FirstOrDefault(region => region.Address == (link.Chosen?.ToString() ?? ""))
            ?? (Regions.Count > 0 ? Regions[0] : null);
        set
        {
            var address = value is null ? null : ServerAddress.Read(value.Address);
            // an invalid address changes nothing
            if (address is not null || value is not { Address: not "" }) link.Choose(address);
        }
    }

    /// <summary>The menu needs the servers as soon as it is created.</summary>
    protected override void OnCreated() => List();

    protected override void OnStarted()
    {
        GameValues.RemoteValuesFetched += Look;
        link.Changed += Look;
        Look();
    }

    void Look()
    {
        List();
        foreach (var region in Regions) if (region.Address != "" && measured.TryAdd(region.Address, 0)) Measure(region.Address);
    }

    void List()
    {
        var known = GameValues.Regions.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(static entry => entry.Split('=', 2))
            .Where(static entry => entry.Length == 2 && ServerAddress.Read(entry[1]) is not null)
            .Select(static entry => new Region(entry[0].Trim(), ServerAddress.Read(entry[1])!.ToString())).ToList();
        if (link.Chosen is { } own && !known.Exists(region => region.Address == own.ToString())) known.Add(new(own.Host, own.ToString()));
        known.Sort((a, b) => Time(a).CompareTo(Time(b)));
        known.Add(new(ThisComputer, ""));
        Regions = [.. known.Select(region => region with { Milliseconds = measured.GetValueOrDefault(region.Address) })];

        int Time(Region region) => measured.GetValueOrDefault(region.Address) is > 0 and var time ? time : int.MaxValue;
    }

    /// <summary>Measures the round-trip time. Uses the second request, since the first one includes connecting.</summary>
    async void Measure(string address)
    {
        try
        {
            using var server = new ServiceClient(ServerAddress.Read(address)!);
            await server.Hello();
            long began = Environment.TickCount64;
            await server.Hello();
            measured[address] = Math.Max(1, (int)(Environment.TickCount64 - began));
            List();
        }
        catch (ServiceException) { }
    }

    protected override void OnDestroyed()
    {
        GameValues.RemoteValuesFetched -= Look;
        link.Changed -= Look;
    }
}
