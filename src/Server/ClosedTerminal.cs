using System.Runtime.InteropServices;

namespace Server;

/// <summary>Lets the server stop properly when its terminal window is closed. The host only handles Ctrl+C and shutdown.</summary>
sealed class ClosedTerminal : IDisposable
{
    readonly TaskCompletionSource closed = new(TaskCreationOptions.RunContinuationsAsynchronously);
    readonly ManualResetEventSlim stopped = new();
    readonly PosixSignalRegistration signal;

    public ClosedTerminal() => signal = PosixSignalRegistration.Create(PosixSignal.SIGHUP, context =>
    {
        context.Cancel = true;
        closed.TrySetResult();
        if (OperatingSystem.IsWindows()) stopped.Wait();          // on Windows the process ends when this handler returns
    });

    public Task Closed => closed.Task;

    public void Dispose()
    {
        stopped.Set();
        signal.Dispose();
    }
}
