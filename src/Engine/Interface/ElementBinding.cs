namespace Engine.Interface;

/// <summary>Binds elements to values. An element follows its value while it is visible, and is not subscribed to it otherwise.</summary>
public static class ElementBinding
{
    /// <summary>Updates the element each time it is shown, and whenever the value changes while it is visible.</summary>
    public static E Bind<E, T>(this E element, Value<T> value, Action<E, T> show) where E : Element
    {
        element.Attach(new Binding(value, () => show(element, value)));
        return element;
    }

    public static Slider Bind(this Slider slider, Value<float> value)
    {
        slider.Changed += chosen => value.Current = chosen;
        return slider.Bind(value, static (slider, now) => slider.Value = now);
    }

    public static Toggle Bind(this Toggle toggle, Value<bool> value)
    {
        toggle.Changed += on => value.Current = on;
        return toggle.Bind(value, static (toggle, now) => toggle.On = now);
    }

    sealed class Binding(INotifyChanged source, Action show) : Component
    {
        protected internal override void OnEnabled() => Bind(source, show);
    }
}
