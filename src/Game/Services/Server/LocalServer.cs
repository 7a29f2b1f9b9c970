using System.ComponentModel;
using System.Diagnostics;
using Network.Service;

namespace Game.Services.Server;

/// <summary>
/// The server for this computer alone. All copies of the game find the same one; the first that needs it starts it, and it ends by
/// itself when nobody has been there for a while.
/// </summary>
public static class LocalServer
{
    const int Patience = 30_000, Idle = 60;

    /// <param name="program">The server's program.</param>
    public static async Task<ServerAddress> Find(string program)
    {
        bool started = false;
        for (long since = Environment.TickCount64; Environment.TickCount64 - since < Patience; await Task.Delay(50).ConfigureAwait(false))
        {
            if (LocalSign.Find(LocalSign.Folder) is { } address && await Answers(address).ConfigureAwait(false)) return address;
            if (!started) Start(program);
            started = true;
        }
        throw new ServiceException(null, "The server of this computer does not answer.");
    }

    static async Task<bool> Answers(ServerAddress address)
    {
        using var server = new ServiceLine(address);
        try { return (await server.Hello().ConfigureAwait(false)).Version == Limits.Version; }
        catch (ServiceException) { return false; }
    }

    static void Start(string program)
    {
        // Its output goes nowhere: whoever waits for the end of the game's must not wait for the server, too.
        var start = new ProcessStartInfo(program, ["--local", "--port", "0", "--idle", $"{Idle}"])
        {
            RedirectStandardInput = true, RedirectStandardOutput = true, RedirectStandardError = true, CreateNoWindow = true,
        };
        try { Process.Start(start)?.Dispose(); }
        catch (Exception missing) when (missing is Win32Exception or FileNotFoundException)
        {
            throw new ServiceException(null, missing.Message, missing);
        }
    }
}
