using Content.Sprites;
using Engine;
using Engine.Interface;
using Game.Modes;

namespace Content.Arenas;

/// <summary>All arenas, in the order of the menu. To add one, add a line here.</summary>
static class ArenaList
{
    public static void Offer()
    {
        Offer(nameof(RuinKorrid), RuinKorrid.Plan, RuinKorrid.Postcard);
        Offer(nameof(DarkcityKorrid), DarkcityKorrid.Plan, DarkcityKorrid.Postcard);
        Offer(nameof(OilfactoryKorrid), OilfactoryKorrid.Plan, OilfactoryKorrid.Postcard);
        Offer(nameof(AfghanistanKorrid), AfghanistanKorrid.Plan, AfghanistanKorrid.Postcard);
        Offer(nameof(IceworldKorrid), IceworldKorrid.Plan, IceworldKorrid.Postcard);
    }

    /// <summary>Registers an arena and its menu picture, which is drawn on 320 by 180 units.</summary>
    static void Offer(string name, Func<ArenaPlan> plan, Action<Pen> postcard)
    {
        Resources.Register(name, plan);
        Resources.Register("MapImage/" + name, () => new Sprite(canvas =>
        {
            using var pen = new Pen(canvas);
            postcard(pen);
        }, 320, 180));
    }
}
