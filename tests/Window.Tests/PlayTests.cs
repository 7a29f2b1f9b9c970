/*
 * Plays the game in a separate process with scripted input and judges it by the files it leaves:
 * screenshots in one test, a JSON report in the other. Run.Play returns only after the process has
 * exited with code 0, so the files are complete when they are read. xUnit creates an instance for
 * each test, so each has its own temporary folder, which Dispose deletes.
 */
namespace Tests;

/// <summary>The real program with its window and scripted input.</summary>
[Trait("Category", "Process")]
public sealed class PlayTests : IDisposable
{
    readonly Run run = new();

    public void Dispose() => run.Dispose();

    [DrawnFact]
    public void All_three_views_draw_the_arena()
    {
        // The pictures are taken at 4, 9 and 14 seconds, because Options rejects a picture whose
        // time isn't before --quit.
        run.Play("--scene", "RuinKorrid", "--bots", "3", "--seed", "5", "--input", Run.Script("walk.txt"), "--camera", "FPS",
            "--quit", "15", "--picture", $"4:{run.File("eyes.png")}", "--picture", $"9:{run.File("shoulder.png")}",
            "--picture", $"14:{run.File("above.png")}");
        foreach (string view in (string[])["eyes.png", "shoulder.png", "above.png"]) run.AssertShowsSomething(view);
    }

    [DrawnFact]
    public void A_short_match_counts_hits_and_goes_on_to_the_next_round()
    {
        run.Play("--scene", "RuinKorrid", "--bots", "8", "--seed", "2", "--round", "1", "--input", Run.Script("fight.txt"), "--quit", "90",
            "--report", run.File("report.json"));
        var report = run.Report("report.json");
        Assert.Equal(1, report.GetProperty("rounds").GetInt32());
        var players = report.GetProperty("players").EnumerateArray().ToArray();
        // Single also fails the test if no player, or more than one, has id 1.
        var me = players.Single(p => p.GetProperty("id").GetInt32() == 1);
        Assert.True(me.GetProperty("hits").GetInt32() > 0, $"{me} has hit nobody");
        Assert.True(players.Sum(p => p.GetProperty("kills").GetInt32()) > 3);
        Assert.True(me.GetProperty("distance").GetInt32() > 15);
    }
}
