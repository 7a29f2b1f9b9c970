namespace Engine;

/// <summary>Counts the bytes allocated in the steps of each component class.</summary>
public sealed class AllocationLog
{
    readonly Dictionary<Type, long> bytes = [];

    internal void Add(Type type, long allocated)
    {
        if (allocated > 0) bytes[type] = bytes.GetValueOrDefault(type) + allocated;
    }

    public IEnumerable<(string Class, long Bytes)> Worst => bytes.OrderByDescending(b => b.Value).Select(b => (b.Key.Name, b.Value));

    public void Clear() => bytes.Clear();
}
