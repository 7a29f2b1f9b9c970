using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Weapons.Guns;

namespace Content.Weapons;

enum Stock { None, Frame, Solid, Wire, Bullpup }
enum Clip { Straight, Curved, Short, Drum, Flat }
enum Sight { Dot, Iron, Scope }

/// <summary>Shoulder-fired guns with a magazine. They share one design and differ in stock, magazine, sight and length.</summary>
sealed record Rifle(GunColours Paint)
{
    public Stock Stock { get; init; } = Stock.Frame;
    public Clip Clip { get; init; } = Clip.Curved;
    public Sight Sight { get; init; } = Sight.Dot;

    /// <summary>Length of the shell, and of the barrel in front of it.</summary>
    public float Fore { get; init; } = .84f;
    public float Barrel { get; init; } = .26f;

    /// <summary>Scale; larger for more powerful guns.</summary>
    public float Bulk { get; init; } = 1;

    /// <summary>Shape of the muzzle, such as a second barrel or a longer brake.</summary>
    public float Brake { get; init; } = .12f;

    public GunLook Build()
    {
        var m = new MeshBuilder();
        float w = .13f * Bulk, top = .12f, end = Fore + Barrel;
        float hold = Math.Min(.4f, Fore - .2f);
        float back = Stock == Stock.Bullpup ? -.62f : -.25f;
        // The shell in two colours, light above and dark below, with a sloping front.
        m.Plate(w, Paint.Shell, (back, -.02f), (back, top - .02f), (back + .04f, top), (.42f, top), (.5f, top - .035f), (.5f, -.02f));
        m.Plate(w * .86f, Paint.Metal, (back + .02f, 0), (.44f, 0), (.44f, -.05f), (.32f, -.1f), (-.18f, -.1f), (back + .02f, -.06f));
        m.Plate(w * 1.06f, Paint.Shell, (.46f, .075f), (.46f, -.05f), (.5f, -.075f), (Fore - .05f, -.065f), (Fore, -.03f), (Fore, .075f),
            (Fore - .04f, .1f), (.5f, .1f));
        m.Plate(w * 1.1f, Paint.Accent, (.4f, .1f), (.47f, .1f), (.5f, -.09f), (.43f, -.09f));
        m.Vents(.58f, (int)((Fore - .6f) / .085f), .015f, w * 1.06f, Paint.Metal);
        m.Lights(back + .1f, .3f, .045f, w, Paint.Light);
        m.Plate(w * 1.04f, Paint.Metal, (.02f, .1f), (.2f, .1f), (.22f, .065f), (0, .065f)); // ejection port
        m.Barrel(Fore - .04f, end, .034f * Bulk, .02f, Paint.Metal);
        m.Barrel(end - Brake, end + .03f, .052f * Bulk, .02f, Paint.Metal, sides: 8);
        m.Block(end - Brake * .7f, end - Brake * .5f, .112f * Bulk, .03f, .02f, Paint.Accent);
        m.Handle(Paint);
        m.ForeGrip(hold, Paint);
        AddStock(m);
        float sight = AddSight(m, Clip == Clip.Flat ? .19f : top); // above a magazine on top of the gun
        var (clip, clipEnd) = Clips.Make(Clip, Paint, Stock == Stock.Bullpup && Clip != Clip.Flat ? -.5f : 0);
        return new(m.Build(), Grips.Rifle(hold, clipEnd), new Vector3(0, .02f, end + .04f))
        {
            SightHeight = sight, ScopeFieldOfView = Sight == Sight.Scope ? 24 : null,
            Parts = [clip, new(ChargingHandle(w), PartMotions.Slide(.13f))],
        };
    }

    Mesh ChargingHandle(float width)
    {
        var m = new MeshBuilder();
        m.Block(.12f, .17f, width + .07f, .03f, .085f, Paint.Metal);
        return m.Build();
    }

    void AddStock(MeshBuilder m)
    {
        switch (Stock)
        {
            case Stock.Frame:
                m.Block(-.6f, -.22f, .06f, .06f, .07f, Paint.Metal);
                m.Plate(.05f, Paint.Metal, (-.3f, .05f), (-.62f, -.12f), (-.62f, -.17f), (-.24f, 0));
                m.Plate(.085f, Paint.Shell, (-.56f, .11f), (-.6f, -.2f), (-.68f, -.22f), (-.7f, .11f));
                m.Block(-.73f, -.69f, .08f, .3f, -.05f, Paint.Grip);
                break;
            case Stock.Solid:
                m.Plate(.09f, Paint.Grip, (-.2f, .1f), (-.2f, -.08f), (-.32f, -.07f), (-.68f, -.22f), (-.72f, -.2f), (-.72f, .06f),
                    (-.5f, .1f));
                m.Block(-.75f, -.71f, .085f, .27f, -.07f, Paint.Metal);
                break;
            case Stock.Wire:
                m.Block(-.56f, -.22f, .03f, .03f, .08f, Paint.Metal);
                m.Block(-.56f, -.22f, .03f, .03f, -.03f, Paint.Metal);
                m.Block(-.6f, -.55f, .06f, .24f, .01f, Paint.Metal);
                break;
            case Stock.Bullpup:
                m.Plate(.12f, Paint.Shell, (-.2f, .03f), (-.2f, -.08f), (-.34f, -.16f), (-.62f, -.2f), (-.68f, -.16f), (-.68f, .08f),
                    (-.58f, .12f), (-.4f, .12f));
                m.Block(-.71f, -.67f, .1f, .26f, -.04f, Paint.Grip);
                break;
        }
    }

    /// <summary>Adds the sight; returns the height of the line of sight.</summary>
    float AddSight(MeshBuilder m, float top)
    {
        m.Rail(-.16f, .4f, top + .008f, Paint.Metal);
        switch (Sight)
        {
            case Sight.Scope:
                m.Scope(-.14f, .4f, top + .115f, Paint);
                return top + .115f;
            case Sight.Iron:
                m.IronSight(-.12f, Fore - .08f, top + .02f, Paint.Metal, Paint.Light);
                m.Block(Fore - .11f, Fore - .05f, .034f, top - .05f, (top + .09f) / 2, Paint.Metal); // the fore-end is lower
                return top + .075f;
            default:
                m.DotSight(.1f, top + .03f, Paint);
                return top + .12f;
        }
    }
}

/// <summary>Magazines. Straight and curved ones show their last eight rounds.</summary>
static class Clips
{
    const int VisibleRounds = 8;

    /// <summary>Returns a magazine and its lower end, where the hand takes it.</summary>
    public static (GunPart Part, Vector3 End) Make(Clip kind, GunColours colours, float back = 0)
    {
        var (full, end) = Body(kind, colours, back, VisibleRounds);
        Mesh[] loaded = kind is Clip.Straight or Clip.Curved
            ? [.. Enumerable.Range(0, VisibleRounds).Select(rounds => Body(kind, colours, back, rounds).Mesh), full] : [];
        return (new(full, PartMotions.Magazine(end)) { Loaded = loaded, FullFrom = PartMotions.NewMagazine }, end);
    }

    static (Mesh Mesh, Vector3 End) Body(Clip kind, GunColours colours, float back, int rounds)
    {
        var m = new MeshBuilder();
        using var _ = m.Place(new Vector3(0, 0, back));
        var end = new Vector3(0, -.34f, .16f);
        switch (kind)
        {
            case Clip.Curved:
                m.Plate(.078f, colours.Metal, (.1f, -.04f), (.25f, -.04f), (.262f, -.18f), (.3f, -.3f), (.36f, -.41f), (.23f, -.48f),
                    (.16f, -.36f), (.115f, -.2f));
                m.Plate(.086f, colours.Accent, (.335f, -.36f), (.362f, -.415f), (.23f, -.485f), (.2f, -.43f));
                AddRounds(m, rounds, -.0085f);
                end = new(0, -.36f, .24f);
                break;
            case Clip.Drum:
                m.Block(.11f, .25f, .08f, .16f, -.1f, colours.Metal);
                using (m.Place(new(.075f, -.26f, .18f), Rotations.Euler(0, 0, 90)))
                {
                    m.Of(Surface.Metal, .5f).Lathe(default, [(0, 0), (.13f, 0), (.15f, .02f), (.15f, .13f), (.13f, .15f), (0, .15f)], 12,
                        colours.Metal);
                    m.Lathe(new(0, -.006f, 0), [(0, 0), (.07f, 0), (.07f, .01f)], 10, colours.Accent);
                }
                break;
            case Clip.Flat:                                       // on top, along the barrel
                m.Plate(.1f, colours.Metal, (-.02f, .125f), (-.02f, .17f), (.02f, .185f), (.6f, .185f), (.62f, .125f));
                m.Lights(.06f, .5f, .155f, .1f, colours.Light, .016f);
                return (m.Build(), new(-.08f, .08f, .02f + back));
            default:
                float foot = kind == Clip.Short ? -.24f : -.42f;
                m.Plate(.078f, colours.Metal, (.1f, -.04f), (.25f, -.04f), (.23f, foot), (.08f, foot));
                m.Plate(.086f, colours.Accent, (.232f, foot + .04f), (.228f, foot - .015f), (.075f, foot - .015f), (.08f, foot + .04f));
                if (kind == Clip.Short) end = new(0, -.2f, .17f); else AddRounds(m, rounds, 0);
                break;
        }
        return (m.Build(), end + new Vector3(0, 0, back));
    }
    static void AddRounds(MeshBuilder m, int count, float slope)
    {
        m.Of(Surface.Metal, .6f);
        for (int i = 0; i < count; i++)
            m.Box(new(0, -.12f - i * .026f, .168f - i * slope), new(.088f, .019f, .1f), Palette.Amber, .006f, jitter: 0);
    }
}
