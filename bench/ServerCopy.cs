using System.Diagnostics;
using System.Globalization;
using Network.Service;

namespace Benchmarks;

/// <summary>The server as a program of its own, for this computer only. What it has kept goes with it.</summary>
sealed class ServerCopy : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("zantorix-server-").FullName;

    /// <param name="port">0 for any; one that others are given by chance may be taken when it starts again.</param>
    public ServerCopy(int port = 0) => Start(port);

    public Process Process { get; private set; } = null!;
    public ServerAddress Address { get; private set; } = null!;

    void Start(int port)
    {
        Process = Process.Start(new ProcessStartInfo("dotnet", [Path.Combine(AppContext.BaseDirectory, "Server.dll"), "--local",
            "--port", port.ToString(CultureInfo.InvariantCulture), "--data", folder]) { RedirectStandardOutput = true })!;
        string said = Process.StandardOutput.ReadLine() ?? throw new IOException("The server did not start.");
        Address = ServerAddress.Read(said.Split("HOST")[1].Insert(0, "127.0.0.1"))!;
    }

    /// <summary>At once, with no chance to say goodbye.</summary>
    public void Kill()
    {
        Process.Kill();
        Process.WaitForExit();
        Process.Dispose();
    }

    /// <summary>After it was killed: with all that it had kept, and where it was.</summary>
    public void StartAgain() => Start(Address.Port);

    public void Dispose()
    {
        Kill();
        Directory.Delete(folder, true);
    }
}
