using System.Globalization;
using Engine.Desktop;
using Zantorix;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
try
{
    var options = Options.Read(args);
    if (options.Help) { Console.WriteLine(Options.HelpText); return 0; }
    var session = new Session(options);
    try
    {
        if (options.Headless) HeadlessRun.Play(session); else WindowRun.Play(session);
        session.Report.Finish();
    }
    finally { session.Close(); }                                  // a file that can't be written must not cost the player his record
    return session.World.Log.ErrorCount == 0 ? 0 : 1;
}
catch (Exception problem) when (problem is FormatException or NoScreenException or IOException or UnauthorizedAccessException or Game.Core.Tables.TableException)
{
    Console.Error.WriteLine(problem.Message);
    return 2;
}
