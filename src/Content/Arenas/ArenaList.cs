using Content.Sprites;
using Engine;
using Engine.Interface;
using Game.Core.Tables;
using Game.Modes;

namespace Content.Arenas;

/// <summary>All arenas, in the order of the menu. To add one, add a line here.</summary>
static partial class ArenaList
{
    public static void Register()
    {
        Resources.Register("arenas", static () => new TableText("arenas", $"{CodeHash}"));
        Register("RuinKorrid", Ruins.Plan, ArenaPreviews.Ruins);
        Register("DarkcityKorrid", DarkCity.Plan, ArenaPreviews.DarkCity);
        Register("OilfactoryKorrid", OilFactory.Plan, ArenaPreviews.OilFactory);
        Register("AfghanistanKorrid", Afghanistan.Plan, ArenaPreviews.Afghanistan);
        Register("IceworldKorrid", IceWorld.Plan, ArenaPreviews.IceWorld);
    }

    /// <summary>Registers an arena and its menu picture, which is drawn on 320 by 180 units.</summary>
    static void Register(string name, Func<ArenaPlan> plan, Action<Pen> drawPreview)
    {
        Resources.Register(name, plan);
        Resources.Register("MapImage/" + name, () => new Sprite(canvas =>
        {
            using var pen = new Pen(canvas);
            drawPreview(pen);
        }, 320, 180));
    }
}
