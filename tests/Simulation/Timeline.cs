/*
 * Writes events as they come, but the state of a world or fighter only when its text differs from
 * the last one written.
 */
using System.Globalization;

namespace Simulation;

/// <summary>Prints each action, and each change of the state on a device.</summary>
sealed class Timeline(TextWriter to)
{
    readonly Dictionary<object, string> shown = [];

    /// <summary>
    /// The invariant culture gives the same decimal point on every machine: 12.5 becomes "12.50",
    /// padded to seven characters.
    /// </summary>
    public void Add(double time, string text) => to.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{time,7:0.00}  {text}"));

    public void Add(double time, MatchView view)
    {
        foreach (var device in view.Devices)
        {
            Show(time, device.World, device.Device.Name, device.State);
            foreach (var fighter in device.Fighters) Show(time, fighter.Key, fighter.Title, fighter.State);
        }
    }

    void Show(double time, object thing, string title, string state)
    {
        if (shown.GetValueOrDefault(thing) == state) return;
        shown[thing] = state;
        Add(time, $"    {title}: {state}");
    }
}
