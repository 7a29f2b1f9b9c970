using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Text.Json;

namespace Benchmarks;

/// <summary>Runs the game headless in its own process, with a temporary data folder.</summary>
sealed class GameProcess : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("zantorix-copy-").FullName;
    readonly Process process;
    readonly Task<string> errors;

    /// <param name="arguments">Command-line options. The data folder, the report and --headless are added.</param>
    public GameProcess(params string[] arguments)
    {
        process = Process.Start(new ProcessStartInfo("dotnet", [Path.Combine(AppContext.BaseDirectory, "Zantorix.dll"), "--headless",
            "--data", Path.Combine(folder, "data"), "--report", ReportFile, .. arguments]) { RedirectStandardError = true })!;
        errors = process.StandardError.ReadToEndAsync();
    }

    string ReportFile => Path.Combine(folder, "report.json");

    /// <summary>Kills the process without saving or disconnecting.</summary>
    public void Kill() => process.Kill();

    /// <summary>Asks the process to end, as on logout. It saves and disconnects first.</summary>
    public void End() => _ = Signal(process.Id, 15);

    [DllImport("libc", EntryPoint = "kill")]
    static extern int Signal(int process, int signal);

    /// <summary>Waits for the process to end. Returns its exit code, error output and report.</summary>
    public (int Code, string Errors, JsonElement? Report) Wait()
    {
        process.WaitForExit();
        return (process.ExitCode, errors.Result,
            File.Exists(ReportFile) ? JsonDocument.Parse(File.ReadAllText(ReportFile)).RootElement : null);
    }

    /// <summary>Returns a free local address for --server.</summary>
    public static string FreeAddress()
    {
        using var socket = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        socket.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        return socket.LocalEndPoint!.ToString()!;
    }

    public void Dispose()
    {
        if (!process.HasExited) process.Kill();
        process.WaitForExit();
        process.Dispose();
        Directory.Delete(folder, true);
    }
}
