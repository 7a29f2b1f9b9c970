using System.Numerics;
using Engine.Input;

namespace Engine.Interface
{
    /// <summary>
    /// Leads pointer, keys and pad to the elements of all canvases, and lays them out. Works the same without a window.
    /// </summary>
    public sealed class InterfaceRoom
    {
        readonly World world;
        readonly List<Canvas> canvases = [];
        readonly List<Panel> open = [];
        Element? hovered, pressed;
        Vector2 pointer;
        float travelled;
        int finger = -1;

        internal InterfaceRoom(World world) => this.world = world;

        /// <summary>The element that keys and pad act on; null while the mouse is in use.</summary>
        public Element? Focus { get; private set; }

        /// <summary>Escape, or B on a pad, when no panel has used it.</summary>
        public event Action? BackPressed;

        /// <summary>Some open panel takes keys and pad from the game.</summary>
        public bool HasKeys
        {
            get
            {
                for (int i = open.Count - 1; i >= 0; i--) if (open[i].Exists() && open[i].TakesKeys) return true;
                return false;
            }
        }

        public IReadOnlyList<Canvas> Canvases => canvases;

        internal void Add(Canvas canvas)
        {
            if (canvases.Contains(canvas)) return;
            int at = canvases.FindIndex(c => c.Order > canvas.Order);
            canvases.Insert(at < 0 ? canvases.Count : at, canvas);
        }

        internal void Take(Canvas canvas) => canvases.Remove(canvas);

        internal void Opened(Panel panel) { open.Remove(panel); open.Add(panel); if (Focus is not null) MoveFocus(Vector2.Zero); }
        internal void Closed(Panel panel) { open.Remove(panel); if (Focus is not null && !Focus.ActiveInHierarchy) Focus = null; }

        Panel? Front
        {
            get
            {
                for (int i = open.Count - 1; i >= 0; i--) if (open[i].Exists() && open[i].TakesKeys) return open[i];
                return null;
            }
        }

        internal void LayOut()
        {
            var window = world.Drawing.WindowSize;
            for (int i = 0; i < canvases.Count; i++) canvases[i].LayOut(window);
        }

        /// <summary>The topmost element that answers the pointer at a point of the window.</summary>
        public Element? At(Vector2 pixel)
        {
            for (int i = canvases.Count - 1; i >= 0; i--) if (canvases[i].At(pixel / canvases[i].PixelsPerUnit) is { } found) return found;
            return null;
        }

        static Vector2 Within(Element e, Vector2 pixel) => e.FromCanvas(pixel / CanvasOf(e).PixelsPerUnit);

        static Canvas CanvasOf(Element e)
        {
            for (SceneObject? o = e; o is not null; o = o.Parent) if (o is Canvas canvas) return canvas;
            throw new InvalidOperationException($"{e} is on no canvas.");
        }

        // ---- events; true when the interface has used them ----

        internal bool Take(in InputEvent e)
        {
            switch (e.Kind)
            {
                case InputKind.MouseMove when !world.Input.WantsMouse: Focus = null; Point(e.Place); return hovered is not null;
                case InputKind.MouseDown when !world.Input.WantsMouse && e.Code == (int)MouseButton.Left: Focus = null; Point(e.Place); return Press();
                case InputKind.MouseUp when e.Code == (int)MouseButton.Left: if (!world.Input.WantsMouse) Point(e.Place); return Release();
                case InputKind.TouchDown when finger < 0: finger = e.Code; Point(e.Place); return Press();
                case InputKind.TouchMove when e.Code == finger: Point(e.Place); return true;
                case InputKind.TouchUp when e.Code == finger: finger = -1; Point(e.Place); return Release();
                case InputKind.Wheel when !world.Input.WantsMouse: return Turn(e.Value);
                case InputKind.KeyDown: return Push((Key)e.Code);
                case InputKind.PadDown: return Push((PadButton)e.Code);
                case InputKind.Text when Focus is { } typing: typing.OnTyped(e.Letter); return true;
                default: return false;
            }
        }

        void Point(Vector2 to)
        {
            var by = to - pointer;
            pointer = to;
            if (pressed is { ActiveInHierarchy: true } dragged)
            {
                travelled += by.Length();
                dragged.OnDragged(Within(dragged, to), by / CanvasOf(dragged).PixelsPerUnit);
            }
            var now = At(to);
            if (now == hovered) return;
            if (hovered is { Alive: true }) hovered.OnPointerLeft();
            hovered = now;
            now?.OnPointerEntered();
        }

        bool Press()
        {
            if (hovered is not { } element) return false;
            (pressed, travelled) = (element, 0);
            element.OnPressed(Within(element, pointer));
            return true;
        }

        bool Release()
        {
            if (pressed is not { } element) return false;
            pressed = null;
            if (element.Alive) element.OnReleased(Within(element, pointer), element.ActiveInHierarchy && hovered == element && travelled < 40 * CanvasOf(element).PixelsPerUnit);
            return true;
        }

        bool Turn(float turns)
        {
            for (var e = hovered; e is not null; e = e.Parent as Element) if (e.OnWheel(turns)) return true;
            return false;
        }

        // ---- keys and pad ----

        bool Push(Key key)
        {
            if (key == Key.Escape) return GoBack();
            if (Front is null) return false;
            switch (key)
            {
                case Key.Enter or Key.Space when Focus is not TextInput || key == Key.Enter: Choose(); break;
                case Key.Backspace: Focus?.OnTyped('\b'); break;
                case Key.Tab or Key.Down: Steer(new(0, 1)); break;
                case Key.Up: Steer(new(0, -1)); break;
                case Key.Left: Steer(new(-1, 0)); break;
                case Key.Right: Steer(new(1, 0)); break;
            }
            return true;
        }

        bool Push(PadButton button)
        {
            if (button == PadButton.B && Front is not null || button == PadButton.Start) return GoBack();
            if (Front is null) return false;
            switch (button)
            {
                case PadButton.A: Choose(); break;
                case PadButton.Up: Steer(new(0, -1)); break;
                case PadButton.Down: Steer(new(0, 1)); break;
                case PadButton.Left: Steer(new(-1, 0)); break;
                case PadButton.Right: Steer(new(1, 0)); break;
            }
            return true;
        }

        bool GoBack()
        {
            if (Front is not { } panel || !panel.GoBack()) BackPressed?.Invoke();
            return true;
        }

        void Choose()
        {
            if (Focus is { UsableInHierarchy: true } chosen) chosen.OnChosen(); else MoveFocus(Vector2.Zero);
        }

        void Steer(Vector2 direction)
        {
            if (Focus is not { UsableInHierarchy: true } focus || !focus.OnSteered(direction)) MoveFocus(direction);
        }

        readonly List<Element> reachable = [];

        /// <summary>To the nearest element that way, as it lies on the screen; to the first when there is no way.</summary>
        void MoveFocus(Vector2 direction)
        {
            if (Front is not { } panel) return;
            reachable.Clear();
            Collect(panel.Object);
            if (reachable.Count == 0) return;
            var from = Focus is { UsableInHierarchy: true } f && direction != default ? f.OnCanvas.Centre : default;
            Element? best = null;
            float least = float.MaxValue;
            foreach (var e in reachable)
            {
                if (e == Focus && direction != default) continue;
                var way = e.OnCanvas.Centre - from;
                float along = Vector2.Dot(way, direction), aside = MathF.Abs(way.X * direction.Y - way.Y * direction.X);
                float cost = from == default ? way.Y * 4 + way.X : along <= 1 ? float.MaxValue : along + aside * 2.5f;
                if (cost < least) (least, best) = (cost, e);
            }
            if (best is null) return;
            Focus = best;
            for (var e = best.Parent; e is not null; e = e.Parent) if (e is ScrollList list) list.Show(best);
        }

        void Collect(SceneObject under)
        {
            foreach (var child in under.Children)
            {
                if (!child.ActiveInHierarchy) continue;
                if (child is Element { TakesFocus: true, UsableInHierarchy: true } e) reachable.Add(e);
                Collect(child);
            }
        }

        public void SetFocus(Element? element) => Focus = element;
    }
}

namespace Engine
{
    public sealed partial class World
    {
        Interface.InterfaceRoom? screens;

        /// <summary>Canvases, focus and what is under the pointer.</summary>
        public Interface.InterfaceRoom Interface => screens ??= new(this);

        partial void LayOutInterface() => screens?.LayOut();
    }
}
