using System.Runtime.CompilerServices;
using Zantorix;

namespace Tests;

public sealed class OptionsTests
{
    [Fact]
    public void The_docs_show_the_list_of_switches_as_it_is()
    {
        string docs = File.ReadAllText(Path.Combine(Path.GetDirectoryName(Here())!, "../../docs/command-line.md")).ReplaceLineEndings("\n");
        Assert.True(docs.Contains($"```\n{Options.HelpText}\n```"), "Put what --help says into docs/command-line.md:\n" + Options.HelpText);
    }

    static string Here([CallerFilePath] string file = "") => file;

    [Theory]
    [InlineData("--nonsense", "There is no switch --nonsense; --help lists them.")]
    [InlineData("--size", "--size wants WxH.")]
    [InlineData("--size 12", "--size 12: a size reads like 1280x720.")]
    [InlineData("--camera eyes", "--camera eyes: it is TopView, FPS or ThirdPerson.")]
    [InlineData("--quality 2", "--quality 2: it is Low, Medium, High or Ultra.")]
    [InlineData("--bots 9", "--bots 9: that is no whole number from 0 to 8.")]
    [InlineData("--round 0", "--round 0: that is no number like 12.5, from 0.1 to 1000.")]
    [InlineData("--picture 3", "--picture 3: a picture reads like 4.5:picture.png.")]
    [InlineData("--headless", "--headless wants --quit SECONDS, or nothing would ever end it.")]
    [InlineData("--headless --quit 9 --picture 3:a.png", "--picture: there are none without a window.")]
    [InlineData("--quit 9 --picture 10:a.png", "--picture: the run ends before, after 9 seconds.")]
    public void What_can_not_be_is_said_before_anything_begins(string line, string sentence) =>
        Assert.Equal(sentence, Assert.Throws<FormatException>(() => Options.Read(line.Split(' '))).Message);
}
