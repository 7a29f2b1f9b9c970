using System.Diagnostics;

namespace Zantorix;

/// <summary>Runs the game without a window: as fast as possible, or in real time in multiplayer.</summary>
static class HeadlessRun
{
    public static void Play(Session session)
    {
        session.Prepare();
        session.World.Drawing.HasRenderer = false;
        var clock = Stopwatch.StartNew();
        while (!session.IsOver)
        {
            while (session.Options.UsesNetwork && clock.Elapsed.TotalSeconds < session.World.RealTime) Thread.Sleep(1);
            session.BeforeFrame();
            session.Report.Step(Engine.World.PhysicsStep);
        }
    }
}
