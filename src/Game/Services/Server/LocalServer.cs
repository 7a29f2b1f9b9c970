using System.ComponentModel;
using System.Diagnostics;
using Network.Service;

namespace Game.Services.Server;

/// <summary>
/// Finds or starts the server on this computer. All game instances share it. It exits by itself when unused, and soon after the game, since
/// Windows doesn't let players update or delete a running program.
/// </summary>
public static class LocalServer
{
    const int Patience = 30_000, Idle = 60;

    /// <param name="program">Path of the server executable.</param>
    public static async Task<ServerAddress> Find(string program)
    {
        Process? started = null;
        try
        {
            for (long end = Environment.TickCount64 + Patience; Environment.TickCount64 < end; await Task.Delay(50).ConfigureAwait(false))
            {
                if (LocalServerFile.Find(LocalServerFile.Folder) is { } address && await Responds(address).ConfigureAwait(false))
                    return address;
                if (started is { HasExited: true, ExitCode: 0 })          // another server was still stopping
                {
                    started.Dispose();
                    started = null;
                }
                started ??= Start(program);
            }
        }
        finally { started?.Dispose(); }
        throw new ServiceException(null, "The server on this computer doesn't respond.");
    }

    static async Task<bool> Responds(ServerAddress address)
    {
        using var server = new ServiceClient(address);
        try { return (await server.Hello().ConfigureAwait(false)).Version == Limits.Version; }
        catch (ServiceException) { return false; }
    }

    static Process Start(string program)
    {
        // Discards the output. Inherited pipes would block callers that wait for the end of the game's output.
        var start = new ProcessStartInfo(program, ["--local", "--port", "0", "--idle", $"{Idle}", "--game", $"{Environment.ProcessId}"])
        {
            RedirectStandardInput = true, RedirectStandardOutput = true, RedirectStandardError = true, CreateNoWindow = true,
        };
        try { return Process.Start(start)!; }
        catch (Exception missing) when (missing is Win32Exception or FileNotFoundException)
        {
            throw new ServiceException(null, missing.Message, missing);
        }
    }
}
