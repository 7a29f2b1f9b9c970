using System.Numerics;

namespace Engine.Input
{
    /// <summary>
    /// Input state as virtual buttons and axes, independent of the device: keyboard, mouse, gamepad or on-screen controls. The
    /// interface receives every event first and consumes those it uses.
    /// </summary>
    public sealed class InputSystem
    {
        sealed class Button
        {
            public ButtonBinding? Binding;
            public bool Held, Pressed, Clicked;
            public bool OnScreen, TouchedOnScreen, DraggedAway;
        }

        List<InputEvent> queued = [], current = [];
        readonly DeviceState devices = new();
        readonly Dictionary<string, Button> buttons = [];
        readonly Dictionary<string, float> onScreen = [];
        int knownBindings = -1;
        bool delaysTouch;
        Interface.Panel? front;

        public Bindings Bindings { get; } = new();

        /// <summary>Whether the game captures the mouse: hidden and confined to the window.</summary>
        public bool CapturesMouse { get; set; }

        /// <summary>Position of the pointer in window pixels.</summary>
        public Vector2 Pointer { get; private set; }

        /// <summary>Mouse movement since the last frame in pixels. This is a distance: don't multiply it by the frame time.</summary>
        public Vector2 MouseDelta { get; private set; }

        /// <summary>Movement of a finger that looks around, since the last frame in pixels of a display with 200 dpi.</summary>
        public Vector2 TouchDelta { get; private set; }

        /// <summary>False after the window has lost the focus that it had, until it returns or the player presses something.</summary>
        public bool HasFocus { get; private set; } = true;

        /// <summary>Whether a gamepad was used last, so that hints show its buttons.</summary>
        public bool UsesGamepad => devices.Used == DeviceKind.Pad;

        /// <summary>Whether the player has put the mouse aside for a gamepad, so that its pointer would only be in the way.</summary>
        public bool HidesPointer => devices.HidesPointer;

        /// <summary>Whether the touch screen was used last, so that on-screen controls are shown.</summary>
        public bool UsesTouch => devices.Used == DeviceKind.Touch;

        /// <summary>Whether Shift is held, even while the player is typing.</summary>
        public bool HoldsShift { get; private set; }

        /// <summary>Whether a panel captures the input. The game's buttons and axes then count as released.</summary>
        public bool Blocked { get; set; }

        /// <summary>
        /// Receives the next press of a key, mouse button or gamepad button instead of the game and the interface. For key
        /// binding. Ignores quick repetitions of an earlier press.
        /// </summary>
        public Action<InputEvent>? NextPress { get; set; }

        /// <summary>Queues an event for the next frame.</summary>
        public void Feed(in InputEvent e) => queued.Add(e);

        // ---- queries ----

        /// <summary>Value of a virtual axis, from -1 to 1.</summary>
        public float Axis(string name)
        {
            if (!IsFree(name)) return 0;
            float value = onScreen.GetValueOrDefault(name);
            if (Bindings.Axis(name) is { } binding)
            {
                value += (Held(binding.Positive) ? 1 : 0) - (Held(binding.Negative) ? 1 : 0);
                if (binding.Stick is { } stick) value += binding.Inverted ? -devices.AxisValue(stick) : devices.AxisValue(stick);
            }
            return Math.Clamp(value, -1, 1);
        }

        /// <summary>Position of a stick or trigger, even while a panel captures the input.</summary>
        public float RawAxis(PadAxis axis) => devices.AxisValue(axis);

        public bool Held(string name) => IsFree(name) && IsDown(name);

        /// <summary>Whether the button is held, even while a panel captures the input.</summary>
        public bool IsDown(string name) => buttons.TryGetValue(name, out var b) && b.Held;

        /// <summary>Whether the button was pressed in this frame.</summary>
        public bool Pressed(string name) => IsFree(name) && buttons.TryGetValue(name, out var b) && b.Pressed;

        /// <summary>Whether the button was released in this frame without having been dragged away.</summary>
        public bool Clicked(string name) => IsFree(name) && buttons.TryGetValue(name, out var b) && b.Clicked;

        bool IsFree(string name) => !Blocked || front.Exists() && front.LeavesToGame(name);

        // ---- on-screen controls ----

        public void SetAxis(string name, float value) => onScreen[name] = value;

        /// <summary>Factor for movements of fingers, which depends on the size of the pixels.</summary>
        public float TouchScale { get; set; } = 1;

        /// <summary>Looks around with a finger.</summary>
        public void AddTouchDelta(Vector2 pixels) => TouchDelta += pixels * TouchScale;

        public void SetButton(string name, bool held, bool draggedAway = false)
        {
            var button = ButtonNamed(name);
            button.OnScreen = held;
            button.TouchedOnScreen |= held;
            button.DraggedAway = !held && draggedAway;
        }

        /// <summary>Releases all buttons and axes until they are pressed again.</summary>
        public void ClearAll()
        {
            devices.Clear();
            onScreen.Clear();
            HoldsShift = false;
            foreach (var b in buttons.Values)
                (b.Held, b.Pressed, b.Clicked, b.OnScreen, b.TouchedOnScreen) = (false, false, false, false, false);
        }

        Button ButtonNamed(string name)
        {
            if (!buttons.TryGetValue(name, out var button)) buttons[name] = button = new Button();
            return button;
        }

        // ---- per frame ----

        internal void Read(World world)
        {
            MouseDelta = TouchDelta = default;
            (queued, current) = (current, queued);
            delaysTouch = false;
            foreach (var e in current) Process(e, world);
            current.Clear();
            front = world.Interface.Front;
            Blocked = front is not null;
            if (knownBindings != Bindings.Changes) LookUpBindings();
            foreach (var button in buttons.Values) Update(button);
            devices.ClearPresses();
        }

        void LookUpBindings()
        {
            foreach (var binding in Bindings.Buttons) ButtonNamed(binding.Name).Binding = binding;
            knownBindings = Bindings.Changes;
        }

        void Process(in InputEvent e, World world)
        {
            // The first touch makes the on-screen controls appear. The event is delayed by a frame so that it can hit them.
            delaysTouch |= e.Kind == InputKind.TouchDown && !UsesTouch;
            if (delaysTouch && e.Kind is InputKind.TouchDown or InputKind.TouchMove or InputKind.TouchUp or InputKind.TouchCancelled)
            {
                devices.Apply(e, consumed: true, world.RealTime);
                Feed(e);
                return;
            }
            if (NextPress is not null && devices.PulledTrigger(e) is { } trigger)
            {
                Process(InputEvent.Down(trigger), world);
                return;
            }
            if (e.Kind == InputKind.MouseMove) (Pointer, MouseDelta) = (e.Position, MouseDelta + e.Move);
            if (e.Kind == InputKind.FocusLost) ClearAll();
            if (e.Kind is InputKind.KeyDown or InputKind.KeyUp && (Key)e.Code is Key.LeftShift or Key.RightShift)
                HoldsShift = e.Kind == InputKind.KeyDown;
            HasFocus = e.Kind switch
            {
                InputKind.FocusLost => false,
                InputKind.FocusGained or InputKind.KeyDown or InputKind.MouseDown or InputKind.PadDown or InputKind.TouchDown => true,
                _ => HasFocus,
            };
            bool isNew = e.Kind is InputKind.KeyDown or InputKind.MouseDown or InputKind.PadDown or InputKind.TouchDown
                && world.Interface.Record(e);
            if (NextPress is { } handler && e.Kind is InputKind.KeyDown or InputKind.MouseDown or InputKind.PadDown or InputKind.Wheel)
            {
                if (!isNew && e.Kind != InputKind.Wheel) return;
                NextPress = null;
                handler(e.Kind == InputKind.Wheel ? InputEvent.Down(DeviceState.WheelButton(e.Value), e.Position) : e);
            }
            else devices.Apply(e, world.Interface.Handle(e), world.RealTime);
        }

        void Update(Button b)
        {
            bool before = b.Held, pressedAgain = b.Binding is not null && devices.WentDown(b.Binding);
            b.Held = b.OnScreen || b.TouchedOnScreen || b.Binding is not null && devices.IsDown(b.Binding);
            b.Pressed = b.Held && (!before || pressedAgain);
            b.Clicked = before && !b.Held && !b.DraggedAway;
            b.TouchedOnScreen = false;
        }
    }
}

namespace Engine
{
    public sealed partial class World
    {
        public Input.InputSystem Input { get; } = new();

        partial void ReadInput() => Input.Read(this);
    }
}
