using System.Globalization;

namespace Simulation;

/// <summary>What happens in a match, for reading: each act, and each change of what a device shows.</summary>
sealed class Timeline(TextWriter to)
{
    readonly Dictionary<(object Device, string What), string> shown = [];

    public void Add(double time, string text) => to.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{time,7:0.00}  {text}"));

    public void Add(double time, MatchView view)
    {
        foreach (var device in view.Devices)
        {
            Show(time, device.World, $"{device.Device.Name} ", "", StateOf(device));
            foreach (var one in device.Fighters)
                Show(time, one.Key, $"{device.Device.Name} ", $"{(one.IsBot ? "bot " : "")}{one.Name} ({one.Id})", StateOf(one));
        }
    }

    void Show(double time, object thing, string device, string name, string state)
    {
        if (shown.GetValueOrDefault((thing, name)) == state) return;
        shown[(thing, name)] = state;
        Add(time, $"    {device}{(name == "" ? "" : $"sees {name}")}: {state}");
    }

    static string StateOf(DeviceView d)
    {
        string where = d.IsLoading ? "loading" : d.Match is null ? d.Room is null ? "menu" : "lobby"
            : $"{d.Scene}, round {d.Round}, {d.Phase}{(d.Phase == MatchPhase.Intermission ? $", winner {d.Winner}" : "")}";
        string points = d is { HasTeams: true, Match: not null } ? $", {d.TeamPoints.One} to {d.TeamPoints.Two}" : "";
        return $"{where}{points}{(d.Me > 0 ? $", member {d.Me}" : "")}{(d.IsMaster ? ", master" : "")}";
    }

    static string StateOf(FighterView f) => (f.IsAlive ? "alive" : "dead") + $" in life {f.Life}, {f.Kills} kills, {f.Deaths} deaths"
        + (f.Team > 0 ? $", team {f.Team}" : "") + (f.CanBeHurt ? "" : ", can't be hurt")
        + (f.IsOwned && !f.HasWorkingWeapon ? ", no working weapon" : "");
}
