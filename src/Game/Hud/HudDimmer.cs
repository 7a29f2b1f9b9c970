using System.Numerics;
using Engine;
using Engine.Interface;
using Game.Control.Cameras;
using Game.Match;
using Game.Player;
using Game.Weapons;

namespace Game.Hud;

/// <summary>
/// Dims parts of the HUD that would hide the fight: some while the player aims through a sight, and in the top view those that cover
/// another player or the crosshair.
/// </summary>
sealed class HudDimmer(Canvas canvas, HudPart[] parts)
{
    const float AimingAlpha = .3f, CoveringAlpha = .25f, Rate = 12;

    /// <summary>Half the size of a player on the screen. The crosshair has no margin, because it often rests just below the time.</summary>
    const float PlayerMargin = 24;

    /// <summary>Positions on the screen that must stay visible, each with the space around it.</summary>
    readonly List<(Vector2 Place, float Margin)> marks = [];

    public void Update(PlayerManager player, float seconds)
    {
        FindMarks(player);
        bool isAiming = player.WeaponManager.Gun.IsAiming;
        float step = Smoothing.Share(Rate, seconds);
        foreach (var part in parts)
        {
            if (!part.DimsWhileAiming && !part.CoveringPane.Exists()) continue;
            var element = (Element)part.Object;
            float target = isAiming && part.DimsWhileAiming ? AimingAlpha : CoversMark(part.CoveringPane) ? CoveringAlpha : 1;
            element.Alpha += (target - element.Alpha) * step;
        }
    }

    void FindMarks(PlayerManager player)
    {
        marks.Clear();
        if (CameraManager.Instance is not { CameraMode: CameraMode.TopView, MainCamera: var camera } || !player.IsAlive()) return;
        marks.Add((canvas.FromWorld(camera, player.Aim.TopViewMark.Point).Place, 0));
        var players = GameManager.Instance!.Players;
        for (int i = 0; i < players.Count; i++)
            if (players[i] != player && players[i].IsAlive()) marks.Add((canvas.FromWorld(camera, players[i].Chest).Place, PlayerMargin));
    }

    bool CoversMark(Element? pane)
    {
        if (marks.Count == 0 || pane is not { ActiveInHierarchy: true }) return false;
        var area = pane.CanvasBounds;
        foreach (var (place, margin) in marks) if (area.Inset(-margin).Contains(place)) return true;
        return false;
    }
}
