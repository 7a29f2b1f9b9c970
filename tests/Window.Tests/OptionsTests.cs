/*
 * Checks the command line from two sides: the help text must stand word for word in the
 * documentation, and Options.Read must answer each bad command line with one exact message. The
 * first test finds the documentation through the path of this source file. The second splits its
 * first string at spaces, so an argument in these cases can't contain a space itself.
 */
using System.Runtime.CompilerServices;
using Zantorix;

namespace Tests;

public sealed class OptionsTests
{
    [Fact]
    public void The_documented_options_are_up_to_date()
    {
        // The path is the one this source file had when it was compiled, not the output folder, so
        // the test needs the source tree to be still in that place.
        string path = Path.Combine(Path.GetDirectoryName(ThisFile())!, "../../docs/command-line.md");
        // A checkout may have \r\n line endings, which would never match the \n around the help
        // text.
        string docs = File.ReadAllText(path).ReplaceLineEndings("\n");
        Assert.True(docs.Contains($"```\n{Options.HelpText}\n```"), "Put what --help says into docs/command-line.md:\n" + Options.HelpText);
    }

    /// <summary>
    /// The compiler puts in the caller's path only if the argument is omitted.
    /// </summary>
    static string ThisFile([CallerFilePath] string file = "") => file;

    /// <summary>
    /// Assert.Throws wants exactly FormatException: a derived type such as UriFormatException fails
    /// too. Names under .invalid are reserved and never resolve, so that case needs no particular
    /// network.
    /// </summary>
    [Theory]
    [InlineData("--nonsense", "Unknown option --nonsense. See --help.")]
    [InlineData("--size", "--size requires a value: WxH.")]
    [InlineData("--size 12", "--size 12: expected WIDTHxHEIGHT, such as 1280x720.")]
    [InlineData("--camera eyes", "--camera eyes: expected TopView, FPS or ThirdPerson.")]
    [InlineData("--quality 2", "--quality 2: expected Low, Medium, High or Ultra.")]
    [InlineData("--bots 9", "--bots 9: expected a whole number from 0 to 8.")]
    [InlineData("--round 0", "--round 0: expected a number from 0.1 to 1000, such as 12.5.")]
    [InlineData("--picture 3", "--picture 3: expected SECONDS:FILE, such as 4.5:picture.png.")]
    [InlineData("--server a/b", "--server a/b: expected an address such as play.example.org or 192.0.2.7:47800.")]
    [InlineData("--lan join --server 1.2.3.4:x", "--server 1.2.3.4:x: expected an address such as 192.168.0.7:50000.")]
    [InlineData("--lan join --server [::1]:5", "--server [::1]:5: games on the local network need an IPv4 address.")]
    [InlineData("--lan join --server no.invalid", "--server no.invalid: there is no such address.")]
    [InlineData("--line 5", "--line 5: expected LOSS,DUP,RTT, such as 5,1,100.")]
    [InlineData("--online quick --round 2", "--round can't be used with --online quick: the server sets the round length.")]
    [InlineData("--headless", "--headless requires --quit SECONDS.")]
    [InlineData("--headless --quit 9 --picture 3:a.png", "--picture can't be used with --headless.")]
    [InlineData("--quit 9 --picture 10:a.png", "--picture: the time must be before --quit (9 seconds).")]
    public void Invalid_options_are_rejected(string arguments, string message) =>
        Assert.Equal(message, Assert.Throws<FormatException>(() => Options.Read(arguments.Split(' '))).Message);
}
