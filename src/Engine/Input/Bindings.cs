namespace Engine.Input;

/// <summary>What works one virtual button. Any of them does.</summary>
public sealed record ButtonBinding(string Name, string Label, Key Key, MouseButton? Mouse, PadButton Pad, Key Second = Key.None);

/// <summary>What works one virtual axis: two keys, or a stick.</summary>
public sealed record AxisBinding(string Name, Key Negative, Key Positive, PadAxis? Stick, bool Turned = false);

/// <summary>The one table of what does what. The game fills it; a player may change every button.</summary>
public sealed class Bindings
{
    readonly Dictionary<string, ButtonBinding> buttons = [];
    readonly Dictionary<string, AxisBinding> axes = [];

    /// <summary>Goes up with every change, so that hints know when they are old.</summary>
    public int Changes { get; private set; }

    public IEnumerable<ButtonBinding> Buttons => buttons.Values;

    public void Set(ButtonBinding binding) { buttons[binding.Name] = binding; Changes++; }
    public void Set(AxisBinding binding) => axes[binding.Name] = binding;

    public ButtonBinding? Button(string name) => buttons.GetValueOrDefault(name);
    internal AxisBinding? Axis(string name) => axes.GetValueOrDefault(name);

    /// <summary>Gives an action another key; whoever had that key loses it.</summary>
    public void Rebind(string name, Key key)
    {
        foreach (var other in buttons.Values.Where(b => b.Key == key && b.Name != name).ToArray()) buttons[other.Name] = other with { Key = Key.None };
        buttons[name] = buttons[name] with { Key = key };
        Changes++;
    }

    /// <summary>What to show in a hint: the key, the mouse button or the pad button that does it.</summary>
    public string HintFor(string name, bool pad)
    {
        if (Button(name) is not { } b) return "";
        if (pad) return b.Pad == PadButton.None ? "" : b.Pad switch
        {
            PadButton.LeftShoulder => "LB", PadButton.RightShoulder => "RB", PadButton.LeftTrigger => "LT", PadButton.RightTrigger => "RT", _ => b.Pad.ToString(),
        };
        if (b.Mouse is { } mouse) return mouse switch { MouseButton.Left => "LMB", MouseButton.Right => "RMB", MouseButton.Middle => "MMB", _ => mouse.ToString() };
        return b.Key switch
        {
            Key.None => "", >= Key.D0 and <= Key.D9 => b.Key.ToString()[1..], Key.LeftShift => "Shift", Key.LeftControl => "Ctrl", Key.Escape => "Esc", _ => b.Key.ToString(),
        };
    }
}
