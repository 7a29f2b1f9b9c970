using System.Runtime.InteropServices;

namespace Zantorix;

/// <summary>Saves and ends the game on logout, shutdown and Ctrl+C. A second signal ends it immediately.</summary>
sealed class TerminationSignals : IDisposable
{
    readonly ManualResetEventSlim saved = new();
    readonly PosixSignalRegistration[] signals;
    bool isEnding;

    public TerminationSignals(Action end)
    {
        signals = [.. new[] { PosixSignal.SIGTERM, PosixSignal.SIGINT, PosixSignal.SIGHUP }.Select(signal =>
            PosixSignalRegistration.Create(signal, context =>
            {
                if (isEnding) return;
                isEnding = context.Cancel = true;
                end();
                if (OperatingSystem.IsWindows()) saved.Wait();    // on Windows the process ends when this handler returns
            }))];
    }

    public void Dispose()
    {
        saved.Set();
        foreach (var signal in signals) signal.Dispose();
    }
}
