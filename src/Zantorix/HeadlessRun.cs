namespace Zantorix;

/// <summary>The game without a window, as fast as it goes.</summary>
static class HeadlessRun
{
    public static void Play(Session session)
    {
        if (session.Options.Quit is null) throw new FormatException("--headless wants --quit SECONDS, or nothing would ever end it.");
        while (!session.IsOver)
        {
            session.BeforeFrame();
            session.Report.Step(Engine.World.PhysicsStep);
        }
    }
}
