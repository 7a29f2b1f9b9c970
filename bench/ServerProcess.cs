using System.Diagnostics;
using System.Globalization;
using Network.Service;

namespace Benchmarks;

/// <summary>Runs the server in its own process, for this computer only and with a temporary data folder.</summary>
sealed class ServerProcess : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("zantorix-server-").FullName;

    readonly string database;
    readonly int heapLimit;

    /// <param name="port">Port, or 0 for any free one. An automatic port may be taken by the time the server restarts.</param>
    /// <param name="database">PostgreSQL connection, or empty for a SQLite file.</param>
    /// <param name="heapLimitMegabytes">Limit for the managed heap, or 0 for none.</param>
    public ServerProcess(int port = 0, string database = "", int heapLimitMegabytes = 0)
    {
        (this.database, heapLimit) = (database, heapLimitMegabytes);
        Start(port);
    }

    public Process Process { get; private set; } = null!;
    public ServerAddress Address { get; private set; } = null!;

    void Start(int port)
    {
        string[] storage = database == "" ? [] : ["--database", database];
        string[] arguments = [Path.Combine(AppContext.BaseDirectory, "Server.dll"), "--local", "--connections", "8000",
            "--accounts", "100000", "--port", port.ToString(CultureInfo.InvariantCulture), "--data", folder, .. storage];
        var start = new ProcessStartInfo("dotnet", arguments) { RedirectStandardOutput = true };
        if (heapLimit > 0) start.Environment["DOTNET_GCHeapHardLimit"] = $"{heapLimit * 1_000_000:x}";
        Process = Process.Start(start)!;
        string output = Process.StandardOutput.ReadLine() ?? throw new IOException("The server did not start.");
        Address = ServerAddress.Read(output.Split(' ')[^1])!;
        Console.WriteLine($"server: {Address}");
    }

    /// <summary>Kills the process without a clean shutdown.</summary>
    public void Kill()
    {
        Process.Kill();
        Process.WaitForExit();
        Process.Dispose();
    }

    /// <summary>Stops the process without ending it, as an overloaded machine does.</summary>
    public void Freeze() => Process.Start("kill", ["-STOP", $"{Process.Id}"]).WaitForExit();

    /// <summary>Restarts a killed server with the same data and address.</summary>
    public void StartAgain() => Start(Address.Port);

    public void Dispose()
    {
        Kill();
        Directory.Delete(folder, true);
    }
}
