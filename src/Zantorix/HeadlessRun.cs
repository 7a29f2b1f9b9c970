using System.Diagnostics;

namespace Zantorix;

/// <summary>The game without a window: as fast as it goes, or by the clock when others play along.</summary>
static class HeadlessRun
{
    public static void Play(Session session)
    {
        session.Prepare();
        var clock = Stopwatch.StartNew();
        while (!session.IsOver)
        {
            while (session.Options.UsesNetwork && clock.Elapsed.TotalSeconds < session.World.RealTime) Thread.Sleep(1);
            session.BeforeFrame();
            session.Report.Step(Engine.World.PhysicsStep);
        }
    }
}
