using System.Globalization;
using Engine.Desktop;
using Game.Core.Tables;
using Zantorix;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
Session? session = null;
Exception? unhandled = null;                                      // on another thread
using ManualResetEventSlim saved = new(), closed = new();
AppDomain.CurrentDomain.UnhandledException += (_, end) =>
{
    const int saveTimeout = 5000;
    if (session is null) return;
    unhandled = end.ExceptionObject as Exception;
    session.End();
    // The process ends when this handler returns, so save first, and wait until the player has read the message.
    if (saved.Wait(saveTimeout)) closed.Wait();
};
try
{
    var options = Options.Read(args);
    if (options.Help) { Console.WriteLine(Options.HelpText); return 0; }
    session = new Session(options);
    using var signals = new TerminationSignals(session.End);
    Play(session);
    saved.Set();
    if (unhandled is not null) return Fail(unhandled);
    return session.World.Log.ErrorCount == 0 ? 0 : 1;
}
catch (Exception problem) when (problem is FormatException or NoScreenException or IOException or UnauthorizedAccessException
    or TableException)
{
    ShowError(problem.Message);
    return 2;
}
catch (Exception exception) { return Fail(exception); }
finally { closed.Set(); }

int Fail(Exception exception)
{
    ShowError(CrashReport.Write(exception, session?.Folder));
    return 1;
}

// Always saves the player's progress. A second exception must not hide the first.
static void Play(Session session)
{
    try
    {
        if (session.Options.Headless) HeadlessRun.Play(session); else WindowRun.Play(session);
        session.Report.Finish();
        session.SendProgress();
    }
    catch
    {
        try { session.Close(); }
        catch (Exception another) { ErrorOutput.Write(another); }
        throw;
    }
    session.Close();
}

// Without a console, nobody would see the error output. Automated runs must not wait for anybody to close the message.
void ShowError(string text)
{
    ErrorOutput.Write(text);
    if (args.Length == 0 || Console.IsErrorRedirected && !Options.AreAutomated(args)) MessageBox.Show("Zantorix", text);
}
