namespace Engine;

/// <summary>Raises an event when it changes. <see cref="Component.Bind(INotifyChanged, Action)"/> subscribes to it.</summary>
public interface INotifyChanged
{
    event Action? Changed;
}

/// <summary>
/// A value with a default and optional bounds. Controls and labels bind to it and follow its changes while they are visible. In saved
/// records it is a plain T.
/// </summary>
public sealed class Value<T> : INotifyChanged, IPlainValue
{
    readonly bool isBounded;

    public Value(T initial) => (Default, Current) = (initial, initial);

    /// <summary>Creates a value that is clamped to a range.</summary>
    public Value(T initial, T min, T max) => (Min, Max, isBounded, Default, Current) = (min, max, true, initial, initial);

    public T Default { get; }
    public T? Min { get; }
    public T? Max { get; }

    public event Action? Changed;

    public T Current
    {
        get;
        set
        {
            if (isBounded) value = IsLess(value, Min!) ? Min! : IsLess(Max!, value) ? Max! : value;
            if (EqualityComparer<T>.Default.Equals(field, value)) return;
            field = value;
            Changed?.Invoke();
        }
    }

    static bool IsLess(T a, T b) => Comparer<T>.Default.Compare(a, b) < 0;

    object? IPlainValue.Plain { get => Current; set => Current = (T)value!; }

    public static implicit operator T(Value<T> value) => value.Current;

    public override string ToString() => $"{Current}";
}

/// <summary>Access to a <see cref="Value{T}"/> of any type, for saved records.</summary>
interface IPlainValue
{
    object? Plain { get; set; }
}
