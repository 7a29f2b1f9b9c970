namespace Tests;

static class Allocations
{
    /// <summary>
    /// Bytes that an action allocates on this thread: the least of several runs, since the runtime itself sometimes allocates a little.
    /// </summary>
    public static long Of(Action action)
    {
        long least = long.MaxValue;
        for (int run = 0; run < 5 && least > 0; run++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            action();
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        return least;
    }
}
