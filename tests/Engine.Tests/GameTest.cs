using Engine;

namespace Tests;

/// <summary>
/// Runs each test in its own world. Tests must not use await: they could resume on another thread, in another test's world.
/// </summary>
public abstract class GameTest : IDisposable
{
    protected readonly World World = new();

    protected GameTest() => World.MakeCurrent();

    public void Dispose()
    {
        if (!World.IsCurrent) throw new InvalidOperationException("A test of the game must not await: step the world instead.");
        World.ReleaseCurrent();
        GC.SuppressFinalize(this);
        if (World.Log.ErrorCount > 0)
            throw new InvalidOperationException("The game logged errors:\n" + string.Join("\n", World.Log.Errors));
    }
}
