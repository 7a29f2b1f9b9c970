namespace Engine;

/// <summary>Registry of shared assets by type and name. Content registers factories once at startup. Thread-safe.</summary>
public static class Resources
{
    static readonly OrderedDictionary<(Type, string), Func<object>> factories = [];
    static readonly System.Collections.Concurrent.ConcurrentDictionary<(Type, string), Lazy<object?>> assets = new();

    public static void Register<T>(string name, Func<T> make) where T : class
    {
        lock (factories) factories[(typeof(T), name)] = make;
    }

    public static bool IsRegistered<T>(string name) where T : class => Find((typeof(T), name)) is not null;

    static Func<object>? Find((Type, string) key)
    {
        lock (factories) return factories.GetValueOrDefault(key);
    }

    /// <summary>All names registered for a type, in order of registration.</summary>
    public static string[] Names<T>() where T : class
    {
        lock (factories) return [.. factories.Keys.Where(static key => key.Item1 == typeof(T)).Select(static key => key.Item2)];
    }

    /// <summary>Number of assets created so far. They are never released.</summary>
    public static int Count => assets.Count;

    /// <summary>
    /// The shared asset with this name, created on first use. If none is registered, logs an error, which fails tests and automated runs,
    /// and returns null.
    /// </summary>
    public static T? Load<T>(string name) where T : class
    {
        var asset = TryLoad<T>(name);
        if (asset is null) World.Current.Log.Error($"There is no {typeof(T).Name} called \"{name}\".");
        return asset;
    }

    /// <summary>Like <see cref="Load"/>, but for assets that may be missing. Concurrent calls create an asset once.</summary>
    public static T? TryLoad<T>(string name) where T : class =>
        (T?)assets.GetOrAdd((typeof(T), name), static key =>
            new(() => Find(key)?.Invoke())).Value;
}
