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
/// Decides whether a press was meant for the control that would receive it. Players need time to react to new controls, and often
/// keep tapping. So a control ignores presses of a series that began before it appeared, moved or changed its action.
/// </summary>
sealed class PressGuard(World world)
{
    /// <summary>Seconds between presses that end a series. Controls that appear by themselves also take this long to respond.</summary>
    public const double Pause = .5;

    /// <summary>Seconds of continued tapping after which presses count, even if the tapping began in the game.</summary>
    const double Insistence = 5;

    /// <summary>Seconds after a press during which changes are treated as its result.</summary>
    const double Reaction = .3;

    /// <summary>Distance in pixels within which presses of a pointer belong to the same series.</summary>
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
    bool isFrontExpected;

    /// <summary>Whether the layout pass moves rows because the player is scrolling.</summary>
    public bool IsScrolling { get; set; }

    /// <summary>Whether current changes are the result of a press.</summary>
    public bool IsExpected => world.RealTime <= expectedUntil;

    /// <summary>Records a press. Call this for every press, including those for the game.</summary>
    /// <param name="hasPlace">Whether players saw where they pressed, so that the position matters.</param>
    public Press Record(in InputEvent e, bool isGameplay, bool hasPlace)
    {
        double now = world.RealTime;
        int code = CodeOf(e), oldest = 0;
        for (int i = 0; i < recent.Length; i++)
        {
            ref var series = ref recent[i];
            if (series.Last < recent[oldest].Last) oldest = i;
            if (series.Code != code || now - series.Last > Pause) continue;
            if (hasPlace && series.Place is { } position && Vector2.Distance(position, e.Position) > SamePlace) continue;
            series.Last = now;
            if (hasPlace) series.Place = e.Position;
            return new(now, series.Began, series.IsGameplay);
        }
        recent[oldest] = new() { Code = code, Place = hasPlace ? e.Position : null, Began = now, Last = now, IsGameplay = isGameplay };
        return new(now, now, isGameplay);
    }

    /// <summary>Groups inputs into series. Enter, Space and A count as one key, and all fingers as one.</summary>
    static int CodeOf(in InputEvent e) => e.Kind switch
    {
        InputKind.KeyDown when (Key)e.Code is Key.Enter or Key.Space => 1,
        InputKind.PadDown when (PadButton)e.Code == PadButton.A => 1,
        InputKind.TouchDown => 2,
        _ => (int)e.Kind << 16 | e.Code + 3,
    };

    /// <summary>Call this when the player activates something.</summary>
    /// <param name="inPanel">Whether a panel captures the input. Its changes may be delayed; changes during play are unrelated.</param>
    public void Activated(bool inPanel) => expectedUntil = world.RealTime + (inPanel ? Reaction : 0);

    /// <summary>Treats changes from now on as unrelated to the last press.</summary>
    public void EndReaction() => expectedUntil = -1;

    /// <summary>Time at which a control that appears or changes now starts to respond.</summary>
    public double ReadyAfter(double gracePeriod = Pause) => IsExpected ? world.RealTime : world.RealTime + gracePeriod;

    /// <summary>Call this when another panel captures the input.</summary>
    public void FrontChanged(Panel front) => (frontReady, isFrontExpected) = (ReadyAfter(front.GracePeriod), IsExpected);

    /// <summary>Call this when a press has closed the chat. Players have already seen the panel behind it.</summary>
    public void TypingEnded() => frontReady = 0;

    /// <summary>Whether a control of the front panel accepts a press. Check again when the press ends.</summary>
    public bool Accepts(Element control, in Press press)
    {
        double ready = Math.Max(control.ReadyAt, frontReady);
        return press.SeriesBegan > ready
            || !control.IsConsequential && press.Began > ready + (press.SeriesIsGameplay ? Insistence : Pause);
    }

    /// <summary>
    /// Whether the front panel accepts a press as a shortcut, as Back or to move the focus. If players open the menu during a fight, their
    /// next press is meant for it.
    /// </summary>
    public bool AcceptsShortcut(in Press press) =>
        press.Began > frontReady && (isFrontExpected || press.SeriesBegan > frontReady || !press.SeriesIsGameplay);
}
