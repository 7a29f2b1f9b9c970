using System.Globalization;

namespace Game.Services;

/// <summary>Records gameplay events, without names, tokens or chat messages.</summary>
public interface IEventLog
{
    void Write(string name, string parameter, string value);
}

/// <summary>Typed methods for all analytics events.</summary>
public static class Analytics
{
    const string Item = "item_name", Screen = "screen_name";

    public static void LogEvent(string name) => OnlineServices.Events.Write(name, "", "");
    public static void LogClick(string clickEvent, string item) => OnlineServices.Events.Write(clickEvent, Item, item);
    public static void LogScreenView(string screen) => OnlineServices.Events.Write("screen_view", Screen, screen);

    public static void LogEventWithParam(string name, string parameter, int value) =>
        OnlineServices.Events.Write(name, parameter, value.ToString(CultureInfo.InvariantCulture));
}
