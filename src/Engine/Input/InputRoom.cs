using System.Numerics;

namespace Engine.Input
{
    /// <summary>
    /// Virtual buttons and axes by name, whatever works them: keys, mouse, pad, or controls on the screen. The interface
    /// sees every event first and keeps what it uses.
    /// </summary>
    public sealed class InputRoom
    {
        const float DeadZone = .16f, TriggerPressed = .35f;

        sealed class Button
        {
            public bool Held, Before, OnScreen, ReleasedByClick;
        }

        readonly List<InputEvent> waiting = [], now = [];
        readonly Dictionary<string, Button> buttons = [];
        readonly Dictionary<string, float> onScreen = [];
        readonly bool[] keys = new bool[256], mouse = new bool[8], pad = new bool[32];
        readonly float[] sticks = new float[8];

        public Bindings Bindings { get; } = new();

        /// <summary>The game wants the mouse for itself: hidden and held in the window.</summary>
        public bool WantsMouse { get; set; }

        /// <summary>In the window's pixels.</summary>
        public Vector2 Pointer { get; private set; }

        /// <summary>How far the mouse went since the last frame, in pixels. A distance: never multiply it by the frame time.</summary>
        public Vector2 MouseTravel { get; private set; }

        /// <summary>A gamepad was used last, so hints show its buttons.</summary>
        public bool UsesPad { get; private set; }

        /// <summary>A finger was used last, so controls belong on the screen.</summary>
        public bool UsesTouch { get; private set; }

        /// <summary>While the interface has the keys, the game's buttons are at rest.</summary>
        public bool Blocked { get; set; }

        /// <summary>Takes an event, to count in the next frame.</summary>
        public void Feed(in InputEvent e) => waiting.Add(e);

        // ---- what the game asks ----

        /// <summary>-1 to 1.</summary>
        public float Axis(string name)
        {
            if (Blocked) return 0;
            float value = onScreen.GetValueOrDefault(name);
            if (Bindings.Axis(name) is { } binding)
            {
                value += (keys[(int)binding.Positive] ? 1 : 0) - (keys[(int)binding.Negative] ? 1 : 0);
                if (binding.Stick is { } stick) value += binding.Turned ? -sticks[(int)stick] : sticks[(int)stick];
            }
            return Math.Clamp(value, -1, 1);
        }

        public bool Held(string name) => !Blocked && buttons.TryGetValue(name, out var b) && b.Held;

        /// <summary>Went down in this frame.</summary>
        public bool Pressed(string name) => !Blocked && buttons.TryGetValue(name, out var b) && b.Held && !b.Before;

        /// <summary>Was let go in this frame, without having been dragged away.</summary>
        public bool Clicked(string name) => !Blocked && buttons.TryGetValue(name, out var b) && !b.Held && b.Before && b.ReleasedByClick;

        // ---- controls on the screen ----

        public void SetAxis(string name, float value) => onScreen[name] = value;

        /// <summary>A finger that looks about counts like the mouse.</summary>
        public void Travel(Vector2 pixels) => MouseTravel += pixels;

        public void SetButton(string name, bool held, bool draggedAway = false)
        {
            var button = Of(name);
            button.OnScreen = held;
            button.ReleasedByClick = !draggedAway;
        }

        /// <summary>Everything is at rest until it is worked anew.</summary>
        public void ClearAll()
        {
            Array.Clear(keys);
            Array.Clear(mouse);
            Array.Clear(pad);
            Array.Clear(sticks);
            onScreen.Clear();
            foreach (var b in buttons.Values) (b.Held, b.Before, b.OnScreen) = (false, false, false);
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
            now.Clear();
            now.AddRange(waiting);
            waiting.Clear();
            foreach (var e in now)
            {
                bool used = world.Interface.Take(e);
                Note(e, used);
            }
            Blocked = world.Interface.HasKeys;
            foreach (var binding in Bindings.Buttons)
            {
                var button = Of(binding.Name);
                button.Before = button.Held;
                bool held = binding.Key != Key.None && keys[(int)binding.Key] || binding.Second != Key.None && keys[(int)binding.Second]
                    || binding.Mouse is { } m && mouse[(int)m] || binding.Pad != PadButton.None && pad[(int)binding.Pad];
                if (held) button.ReleasedByClick = true;
                button.Held = held || button.OnScreen;
            }
        }

        void Note(in InputEvent e, bool used)
        {
            switch (e.Kind)
            {
                case InputKind.KeyDown: keys[e.Code] = !used; UsesPad = UsesTouch = false; break;
                case InputKind.KeyUp: keys[e.Code] = false; break;
                case InputKind.MouseDown: mouse[e.Code] = !used; UsesPad = UsesTouch = false; break;
                case InputKind.MouseUp: mouse[e.Code] = false; break;
                case InputKind.MouseMove: Pointer = e.Place; MouseTravel += e.Move; break;
                case InputKind.PadDown: pad[e.Code] = !used; (UsesPad, UsesTouch) = (true, false); break;
                case InputKind.TouchDown: (UsesPad, UsesTouch) = (false, true); break;
                case InputKind.PadUp: pad[e.Code] = false; break;
                case InputKind.PadAxis: Tilt((PadAxis)e.Code, e.Value); break;
                case InputKind.FocusLost: ClearAll(); break;
            }
        }

        void Tilt(PadAxis axis, float value)
        {
            float beyond = Math.Max(0, MathF.Abs(value) - DeadZone) / (1 - DeadZone);
            if (beyond > .3f) UsesPad = true;
            sticks[(int)axis] = MathF.Sign(value) * beyond;
            if (axis == PadAxis.LeftTrigger) pad[(int)PadButton.LeftTrigger] = value > TriggerPressed;
            if (axis == PadAxis.RightTrigger) pad[(int)PadButton.RightTrigger] = value > TriggerPressed;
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
