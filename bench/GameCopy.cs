using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Text.Json;

namespace Benchmarks;

/// <summary>The game as a program of its own: nobody watches it, and what it has saved goes with it.</summary>
sealed class GameCopy : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("zantorix-copy-").FullName;
    readonly Process process;
    readonly Task<string> said;

    /// <param name="arguments">As on the command line; the folder, the report and "--headless" come by themselves.</param>
    public GameCopy(params string[] arguments)
    {
        process = Process.Start(new ProcessStartInfo("dotnet", [Path.Combine(AppContext.BaseDirectory, "Zantorix.dll"), "--headless",
            "--data", Path.Combine(folder, "data"), "--report", ReportFile, .. arguments]) { RedirectStandardError = true })!;
        said = process.StandardError.ReadToEndAsync();
    }

    string ReportFile => Path.Combine(folder, "report.json");

    /// <summary>At once, with no chance to say goodbye.</summary>
    public void Kill() => process.Kill();

    /// <summary>As when somebody logs out: it saves and says goodbye, and that takes a moment.</summary>
    public void End() => _ = Signal(process.Id, 15);

    [DllImport("libc", EntryPoint = "kill")]
    static extern int Signal(int process, int signal);

    /// <summary>How it went, when it has ended by itself: its exit code, what it complained of, and its report.</summary>
    public (int Code, string Said, JsonElement? Report) Wait()
    {
        process.WaitForExit();
        return (process.ExitCode, said.Result,
            File.Exists(ReportFile) ? JsonDocument.Parse(File.ReadAllText(ReportFile)).RootElement : null);
    }

    /// <summary>A place on this computer where nobody listens yet: for "--server".</summary>
    public static string FreePlace()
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
