using System.Numerics;
using Engine.Input;

namespace Engine.Interface;

/// <summary>One press of a key, a button or a finger, and the series of quick presses that it belongs to.</summary>
/// <param name="SeriesIsGameplay">The series began with a press for the game, such as a jump.</param>
readonly record struct Press(double Began, double SeriesBegan, bool SeriesIsGameplay)
{
    public bool StartsSeries => Began == SeriesBegan;
}

/// <summary>
/// Decides whether a press was meant for the control that would receive it. Players need a moment to react to what appears, and keep
/// tapping meanwhile, so a control ignores presses that belong to a series from before it appeared, moved or changed its action.
/// </summary>
sealed class PressGuard(World world)
{
    /// <summary>Seconds between presses that end a series. Controls that appear by themselves also take this long to respond.</summary>
    public const double Pause = .5;

    /// <summary>Who taps a panel for so long means it, even when the tapping began in the game.</summary>
    const double Insistence = 5;

    /// <summary>Changes this soon after a press are what the player expects of it.</summary>
    const double Reaction = .3;

    /// <summary>In pixels: presses of the pointer this close together hit the same control.</summary>
    const float SamePlace = 32;

    struct Series
    {
        public int Code;
        public Vector2? Place;
        public double Began, Last;
        public bool IsGameplay;
    }

    readonly Series[] recent = new Series[8];
    double expectedUntil = -1, frontReady;

    /// <summary>The list that is being laid out has been scrolled: its rows move because the player moves them.</summary>
    public bool IsScrolling { get; set; }

    /// <summary>What changes now is the result of a press.</summary>
    public bool IsExpected => world.RealTime <= expectedUntil;

    /// <summary>Call this for every press, including those for the game.</summary>
    /// <param name="hasPlace">The pointer was visible, so its place counts.</param>
    public Press Record(in InputEvent e, bool isGameplay, bool hasPlace)
    {
        double now = world.RealTime;
        int code = CodeOf(e), oldest = 0;
        for (int i = 0; i < recent.Length; i++)
        {
            ref var series = ref recent[i];
            if (series.Last < recent[oldest].Last) oldest = i;
            if (series.Code != code || now - series.Last > Pause) continue;
            if (hasPlace && series.Place is { } place && Vector2.Distance(place, e.Place) > SamePlace) continue;
            series.Last = now;
            if (hasPlace) series.Place = e.Place;
            return new(now, series.Began, series.IsGameplay);
        }
        recent[oldest] = new() { Code = code, Place = hasPlace ? e.Place : null, Began = now, Last = now, IsGameplay = isGameplay };
        return new(now, now, isGameplay);
    }

    /// <summary>All that activates the focused control counts as one key, and all fingers as one.</summary>
    static int CodeOf(in InputEvent e) => e.Kind switch
    {
        InputKind.KeyDown when (Key)e.Code is Key.Enter or Key.Space => 1,
        InputKind.PadDown when (PadButton)e.Code == PadButton.A => 1,
        InputKind.TouchDown => 2,
        _ => (int)e.Kind << 16 | e.Code + 3,
    };

    /// <summary>The player is activating something right now.</summary>
    /// <param name="inPanel">Its panel captures input, so a change may take a moment; the game changes by itself all the time.</param>
    public void Activated(bool inPanel) => expectedUntil = world.RealTime + (inPanel ? Reaction : 0);

    /// <summary>When a control that appears or changes now starts to respond.</summary>
    public double ReadyAfter(double gracePeriod = Pause) => IsExpected ? world.RealTime : world.RealTime + gracePeriod;

    /// <summary>Another panel captures the input now.</summary>
    public void FrontChanged(Panel front) => frontReady = ReadyAfter(front.GracePeriod);

    /// <summary>Whether a press counts on this control of the panel that captures input. Ask again when the press ends.</summary>
    public bool Accepts(Element control, in Press press)
    {
        double ready = Math.Max(control.ReadyAt, frontReady);
        return press.SeriesBegan > ready
            || !control.IsConsequential && press.Began > ready + (press.SeriesIsGameplay ? Insistence : Pause);
    }

    /// <summary>Whether a shortcut or the way back counts, which belong to the panel and not to one of its controls.</summary>
    public bool AcceptsShortcut(in Press press) =>
        press.Began > frontReady && (press.SeriesBegan > frontReady || !press.SeriesIsGameplay);
}
