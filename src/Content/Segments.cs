namespace Content;

/// <summary>Positions for objects in pairs or rows around a centre.</summary>
static class Segments
{
    /// <summary>-1 and 1, to build something on both sides.</summary>
    public static ReadOnlySpan<int> Sides => [-1, 1];

    /// <summary>The centre of one of several equal parts.</summary>
    public static float CentreOf(int part, int parts, float length) => ((part + .5f) / parts - .5f) * length;

    /// <summary>The position of a post between or beside the parts. There is one more post than parts.</summary>
    public static float EdgeOf(int post, int parts, float length) => (post / (float)parts - .5f) * length;
}
