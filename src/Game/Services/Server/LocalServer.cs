using System.ComponentModel;
using System.Diagnostics;
using Network.Service;

namespace Game.Services.Server;

/// <summary>Finds or starts the server on this computer. All game instances share it. It exits by itself when unused.</summary>
public static class LocalServer
{
    const int Patience = 30_000, Idle = 60;

    /// <param name="program">Path of the server executable.</param>
    public static async Task<ServerAddress> Find(string program)
    {
        bool started = false;
        for (long since = Environment.TickCount64; Environment.TickCount64 - since < Patience; await Task.Delay(50).ConfigureAwait(false))
        {
            if (LocalServerFile.Find(LocalServerFile.Folder) is { } address && await Responds(address).ConfigureAwait(false))
                return address;
            if (!started) Start(program);
            started = true;
        }
        throw new ServiceException(null, "The server on this computer doesn't respond.");
    }

    static async Task<bool> Responds(ServerAddress address)
    {
        using var server = new ServiceClient(address);
        try { return (await server.Hello().ConfigureAwait(false)).Version == Limits.Version; }
        catch (ServiceException) { return false; }
    }

    static void Start(string program)
    {
        // Discards the output. Inherited pipes would block callers that wait for the end of the game's output.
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
