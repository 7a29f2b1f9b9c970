using System.Numerics;
using Engine.Drawing;
using Engine.Interface;
using Game.Interface;
using Game.Player;

namespace Game.Hud;

/// <summary>Shows a dead player who killed them from where: a name above that place, or at the edge of the picture.</summary>
sealed class KillerMark : Element
{
    const float Height = 30, SideMargin = 170, TopMargin = 245, BottomMargin = 175, PortraitMargin = 300;

    readonly Label name = Ui.Text("", 17, Theme.Enemy, Weight.Black);
    readonly Picture arrow = new("pointer", Theme.Enemy);
    readonly Pane pane = new(Theme.HudPanel, across: true) { Align = .5f };
    Vector3 place;

    public KillerMark() => this.At(.5f, .5f).With(pane.At(.5f, .5f, height: Height).With(Ui.Space(4), name, Ui.Space(4)),
        arrow.At(.5f, .5f, width: 33, height: 22));

    /// <summary>Keeps it clear of the panes and messages above and the buttons below, in portrait windows also of the kill feed.</summary>
    static Vector2 EdgeMargin(bool isAbove) => new(SideMargin, MenuUi.IsPortrait ? PortraitMargin : isAbove ? TopMargin : BottomMargin);

    public void Show(PlayerManager killer)
    {
        (place, Active) = (killer.Head, true);
        name.Set(killer.PlayerId.PlayerName);
    }

    public void Follow(Camera camera)
    {
        var (seen, ahead) = Canvas!.FromWorld(camera, place + Vector3.UnitY);
        var offset = (seen - Canvas.Extent / 2) * (ahead < 0 ? -1 : 1);
        var room = (Canvas.Extent / 2 - EdgeMargin(isAbove: offset.Y < 0)) / Vector2.Max(Vector2.Abs(offset), Vector2.One);
        float share = Math.Min(room.X, room.Y);
        bool isInPicture = ahead > 0 && share >= 1;
        var direction = isInPicture ? Vector2.UnitY : Vector2.Normalize(offset);
        LocalPosition = new(isInPicture ? offset - new Vector2(0, Height) : offset * share, 0);
        arrow.LocalPosition = new(direction * new Vector2(pane.Area.Width / 2 + 16, Height / 2 + 13), 0);
        arrow.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.Atan2(-direction.X, direction.Y));
    }
}
