using System.Globalization;
using Engine.Desktop;
using Game.Core.Tables;
using Zantorix;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
Session? session = null;
Exception? elsewhere = null;                                      // an unhandled exception on another thread
using var closed = new ManualResetEventSlim();
AppDomain.CurrentDomain.UnhandledException += (_, end) =>
{
    const int longest = 5000;
    if (session is null) return;
    elsewhere = end.ExceptionObject as Exception;
    session.End();
    closed.Wait(longest);                                         // the process ends when this handler returns, so save first
};
try
{
    var options = Options.Read(args);
    if (options.Help) { Console.WriteLine(Options.HelpText); return 0; }
    session = new Session(options);
    using var signals = new TerminationSignals(session.End);
    Play(session);
    if (elsewhere is not null) return Fail(elsewhere);
    return session.World.Log.ErrorCount == 0 ? 0 : 1;
}
catch (Exception problem) when (problem is FormatException or NoScreenException or IOException or UnauthorizedAccessException
    or TableException)
{
    Tell(problem.Message);
    return 2;
}
catch (Exception mistake) { return Fail(mistake); }
finally { closed.Set(); }

int Fail(Exception mistake)
{
    Tell(CrashReport.Write(mistake, session?.Folder));
    return 1;
}

// Always saves the player's progress. A second exception must not hide the first.
static void Play(Session session)
{
    try
    {
        if (session.Options.Headless) HeadlessRun.Play(session); else WindowRun.Play(session);
        session.Report.Finish();
    }
    catch
    {
        try { session.Close(); }
        catch (Exception another) { Console.Error.WriteLine(another); }
        throw;
    }
    session.Close();
}

// Without a console, nobody would see the error output.
void Tell(string text)
{
    Console.Error.WriteLine(text);
    if (args.Length == 0) MessageBox.Show("Zantorix", text);
}
