namespace Engine;

/// <summary>
/// The enabled components that override one kind of step, in the order in which they were first enabled. A component that is enabled again
/// returns to its place.
/// </summary>
sealed class StepList(Steps step)
{
    static readonly Comparer<Component> byOrder = Comparer<Component>.Create(static (a, b) => a.order.CompareTo(b.order));
    readonly List<Component> components = [], added = [];

    public void Add(Component c)
    {
        if ((c.steps & ~c.listedSteps & step) == 0) return;
        c.listedSteps |= step;
        added.Add(c);
    }

    /// <summary>Runs the step of all components. Those that are enabled meanwhile follow the next time.</summary>
    public void Run(World world)
    {
        foreach (var c in added) components.Insert(~components.BinarySearch(c, byOrder), c);
        added.Clear();
        int kept = 0;
        for (int i = 0; i < components.Count; i++)
        {
            var c = components[i];
            if (!c.running)
            {
                c.listedSteps &= ~step;
                continue;
            }
            components[kept++] = c;
            if (c.awaitsStart) continue;
            long before = world.AllocationLog is null ? 0 : GC.GetAllocatedBytesForCurrentThread();
            try
            {
                if (step == Steps.Physics) c.OnPhysicsStep();
                else if (step == Steps.Frame) c.OnFrame();
                else c.OnLateFrame();
            }
            catch (Exception problem) { world.Log.Error($"{c.GetType().Name} of {c.Object.Name} failed in its step", problem); }
            world.AllocationLog?.Add(c.GetType(), GC.GetAllocatedBytesForCurrentThread() - before);
        }
        components.RemoveRange(kept, components.Count - kept);
    }
}
