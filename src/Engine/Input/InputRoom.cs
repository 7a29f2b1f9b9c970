using System.Numerics;

namespace Engine.Input
{
    /// <summary>
    /// Virtual buttons and axes by name, whatever works them: keys, mouse, pad, or controls on the screen. The interface
    /// sees every event first and keeps what it uses.
    /// </summary>
    public sealed class InputRoom
    {
        sealed class Button
        {
            public ButtonBinding? Binding;
            public bool Held, Pressed, Clicked;
            public bool OnScreen, TouchedOnScreen, DraggedAway;
        }

        List<InputEvent> waiting = [], now = [];
        readonly DeviceState devices = new();
        readonly Dictionary<string, Button> buttons = [];
        readonly Dictionary<string, float> onScreen = [];
        int knownBindings = -1;
        bool makesRoom;
        Interface.Panel? front;

        public Bindings Bindings { get; } = new();

        /// <summary>The game wants the mouse for itself: hidden and held in the window.</summary>
        public bool WantsMouse { get; set; }

        /// <summary>In the window's pixels.</summary>
        public Vector2 Pointer { get; private set; }

        /// <summary>How far the mouse went since the last frame, in pixels. A distance: never multiply it by the frame time.</summary>
        public Vector2 MouseTravel { get; private set; }

        /// <summary>A gamepad was used last, so hints show its buttons.</summary>
        public bool UsesPad => devices.Used == DeviceKind.Pad;

        /// <summary>A finger was used last, so controls belong on the screen.</summary>
        public bool UsesTouch => devices.Used == DeviceKind.Touch;

        /// <summary>While the interface has the keys, the game's buttons are at rest.</summary>
        public bool Blocked { get; set; }

        /// <summary>
        /// Receives the next press of a key, a mouse button or a gamepad button instead of anything else: for choosing a new key. Quick
        /// repetitions of an earlier press are ignored.
        /// </summary>
        public Action<InputEvent>? NextPress { get; set; }

        /// <summary>Takes an event, to count in the next frame.</summary>
        public void Feed(in InputEvent e) => waiting.Add(e);

        // ---- what the game asks ----

        /// <summary>-1 to 1.</summary>
        public float Axis(string name)
        {
            if (!IsFree(name)) return 0;
            float value = onScreen.GetValueOrDefault(name);
            if (Bindings.Axis(name) is { } binding)
            {
                value += (Held(binding.Positive) ? 1 : 0) - (Held(binding.Negative) ? 1 : 0);
                if (binding.Stick is { } stick) value += binding.Turned ? -devices.Tilt(stick) : devices.Tilt(stick);
            }
            return Math.Clamp(value, -1, 1);
        }

        /// <summary>How a stick or a trigger stands, also while the interface has the keys.</summary>
        public float Tilt(PadAxis axis) => devices.Tilt(axis);

        public bool Held(string name) => IsFree(name) && buttons.TryGetValue(name, out var b) && b.Held;

        /// <summary>Went down in this frame.</summary>
        public bool Pressed(string name) => IsFree(name) && buttons.TryGetValue(name, out var b) && b.Pressed;

        /// <summary>Was let go in this frame, without having been dragged away.</summary>
        public bool Clicked(string name) => IsFree(name) && buttons.TryGetValue(name, out var b) && b.Clicked;

        bool IsFree(string name) => !Blocked || front.Exists() && front.LeavesToGame(name);

        // ---- controls on the screen ----

        public void SetAxis(string name, float value) => onScreen[name] = value;

        /// <summary>A finger that looks about counts like the mouse.</summary>
        public void Travel(Vector2 pixels) => MouseTravel += pixels;

        public void SetButton(string name, bool held, bool draggedAway = false)
        {
            var button = Of(name);
            button.OnScreen = held;
            button.TouchedOnScreen |= held;
            button.DraggedAway = !held && draggedAway;
        }

        /// <summary>Everything is at rest until it is worked anew.</summary>
        public void ClearAll()
        {
            devices.Clear();
            onScreen.Clear();
            foreach (var b in buttons.Values)
                (b.Held, b.Pressed, b.Clicked, b.OnScreen, b.TouchedOnScreen) = (false, false, false, false, false);
        }

        Button Of(string name)
        {
            if (!buttons.TryGetValue(name, out var button)) buttons[name] = button = new Button();
            return button;
        }

        // ---- a frame ----

        internal void Read(World world)
        {
            MouseTravel = default;
            (waiting, now) = (now, waiting);
            makesRoom = false;
            foreach (var e in now) Take(e, world);
            now.Clear();
            front = world.Interface.Front;
            Blocked = front is not null;
            if (knownBindings != Bindings.Changes) LookUpBindings();
            foreach (var button in buttons.Values) Work(button);
            devices.ForgetPresses();
        }

        void LookUpBindings()
        {
            foreach (var binding in Bindings.Buttons) Of(binding.Name).Binding = binding;
            knownBindings = Bindings.Changes;
        }

        void Take(in InputEvent e, World world)
        {
            // At the first touch controls for fingers appear. It counts a frame later, when they are there to be touched.
            makesRoom |= e.Kind == InputKind.TouchDown && !UsesTouch;
            if (makesRoom && e.Kind is InputKind.TouchDown or InputKind.TouchMove or InputKind.TouchUp)
            {
                devices.Note(e, used: true);
                Feed(e);
                return;
            }
            if (e.Kind == InputKind.MouseMove) (Pointer, MouseTravel) = (e.Place, MouseTravel + e.Move);
            if (e.Kind == InputKind.FocusLost) ClearAll();
            bool isNew = e.Kind is InputKind.KeyDown or InputKind.MouseDown or InputKind.PadDown or InputKind.TouchDown
                && world.Interface.Record(e);
            if (NextPress is { } chooses && e.Kind is InputKind.KeyDown or InputKind.MouseDown or InputKind.PadDown)
            {
                if (!isNew) return;
                NextPress = null;
                chooses(e);
            }
            else devices.Note(e, world.Interface.Take(e));
        }

        void Work(Button b)
        {
            bool before = b.Held, again = b.Binding is not null && devices.WentDown(b.Binding);
            b.Held = b.OnScreen || b.TouchedOnScreen || b.Binding is not null && devices.IsDown(b.Binding);
            b.Pressed = b.Held && (!before || again);
            b.Clicked = before && !b.Held && !b.DraggedAway;
            b.TouchedOnScreen = false;
        }
    }
}

namespace Engine
{
    public sealed partial class World
    {
        public Input.InputRoom Input { get; } = new();

        partial void ReadInput() => Input.Read(this);
    }
}
