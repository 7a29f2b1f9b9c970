using Engine.Drawing;
using Engine.Interface;
using Game.Control.Cameras;

namespace Game.Hud;

/// <summary>The view through a scope: a round cutout with fine crosshairs and marks.</summary>
public sealed class ScopeView : HudPart
{
    readonly Lens lens = new();

    protected override Element Layout() => new Element().Fill().With(lens.Fill());

    /// <summary>After the camera, which hides the gun in the same frame.</summary>
    protected override void OnLateFrame() => lens.Active = CameraManager.Instance is { CameraMode: Game.Weapons.CameraMode.FPS,
        ViewModel.IsThroughScope: true };

    sealed class Lens : Element
    {
        static readonly uint black = Colour.Hex(0x06080c), line = Colour.Hex(0x06080c, .85f), light = Colour.Hex(0xff5a3c);

        protected override void Draw(DrawList list)
        {
            var centre = Area.Centre;
            float radius = Area.Height * .46f, outerRadius = Area.Width + Area.Height;
            uint tint = World.Drawing.EdgeTint, surround = Colour.Mix(black, tint | 0xff000000, (tint >> 24) / 510f);
            list.Ring(Around(outerRadius), outerRadius - radius, 1, surround);
            list.Ring(Around(radius + 1), radius * .05f, 1, Colour.WithAlpha(black, .5f));
            Line(radius * .1f, radius, 1.4f);
            Line(radius * .55f, radius, 4);
            for (int i = 1; i <= 4; i++) list.Box(new(centre.X - 7 + i, centre.Y + radius * .11f * i, 14 - 2 * i, 1.4f), new(line));
            list.Box(new(centre.X - 1.5f, centre.Y - 1.5f, 3, 3), new(light));

            Rect Around(float r) => new(centre.X - r, centre.Y - r, r * 2, r * 2);

            void Line(float from, float to, float width)
            {
                list.Box(new(centre.X - to, centre.Y - width / 2, to - from, width), new(line));
                list.Box(new(centre.X + from, centre.Y - width / 2, to - from, width), new(line));
                list.Box(new(centre.X - width / 2, centre.Y + from, width, to - from), new(line));
                list.Box(new(centre.X - width / 2, centre.Y - to, width, to - from), new(line));
            }
        }
    }
}
