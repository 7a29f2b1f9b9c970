using System.Globalization;
using Engine.Desktop;
using Game.Core.Tables;
using Zantorix;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
try
{
    var options = Options.Read(args);
    if (options.Help) { Console.WriteLine(Options.HelpText); return 0; }
    var session = new Session(options);
    using var signals = new EndSignals(session.End);
    try
    {
        if (options.Headless) HeadlessRun.Play(session); else WindowRun.Play(session);
        session.Report.Finish();
    }
    finally { session.Close(); }                                  // whatever has happened, the player keeps his record
    return session.World.Log.ErrorCount == 0 ? 0 : 1;
}
catch (Exception problem) when (problem is FormatException or NoScreenException or IOException or UnauthorizedAccessException
    or TableException)
{
    Tell(problem.Message);
    return 2;
}
catch (Exception mistake)
{
    Tell($"The game has met a mistake of its own and had to end: {mistake.Message}");
    Console.Error.WriteLine(mistake);
    return 1;
}

// Who has started the game by a double click sees no error output.
void Tell(string text)
{
    Console.Error.WriteLine(text);
    if (args.Length == 0) MessageBox.Show("Zantorix", text);
}
