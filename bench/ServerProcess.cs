using System.Diagnostics;
using System.Globalization;
using Network.Service;

namespace Benchmarks;

/// <summary>Runs the server in its own process, for this computer only and with a temporary data folder.</summary>
sealed class ServerProcess : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("zantorix-server-").FullName;

    /// <param name="port">Port, or 0 for any free one. An automatic port may be taken by the time the server restarts.</param>
    public ServerProcess(int port = 0) => Start(port);

    public Process Process { get; private set; } = null!;
    public ServerAddress Address { get; private set; } = null!;

    void Start(int port)
    {
        Process = Process.Start(new ProcessStartInfo("dotnet", [Path.Combine(AppContext.BaseDirectory, "Server.dll"), "--local",
            "--port", port.ToString(CultureInfo.InvariantCulture), "--data", folder]) { RedirectStandardOutput = true })!;
        string output = Process.StandardOutput.ReadLine() ?? throw new IOException("The server did not start.");
        Address = ServerAddress.Read(output.Split(' ')[^1])!;
    }

    /// <summary>Kills the process without a clean shutdown.</summary>
    public void Kill()
    {
        Process.Kill();
        Process.WaitForExit();
        Process.Dispose();
    }

    /// <summary>Restarts a killed server with the same data and address.</summary>
    public void StartAgain() => Start(Address.Port);

    public void Dispose()
    {
        Kill();
        Directory.Delete(folder, true);
    }
}
