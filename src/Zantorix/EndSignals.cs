using System.Runtime.InteropServices;

namespace Zantorix;

/// <summary>
/// Logging out, shutting down and Ctrl+C end the game as its window's button does, with everything saved. A second one does not wait.
/// </summary>
sealed class EndSignals : IDisposable
{
    readonly ManualResetEventSlim saved = new();
    readonly PosixSignalRegistration[] signals;
    bool asked;

    public EndSignals(Action end)
    {
        signals = [.. new[] { PosixSignal.SIGTERM, PosixSignal.SIGINT, PosixSignal.SIGHUP }.Select(signal =>
            PosixSignalRegistration.Create(signal, context =>
            {
                if (asked) return;
                asked = context.Cancel = true;
                end();
                if (OperatingSystem.IsWindows()) saved.Wait();    // there the process ends with this call
            }))];
    }

    public void Dispose()
    {
        saved.Set();
        foreach (var signal in signals) signal.Dispose();
    }
}
