namespace Content;

/// <summary>Where things stand that come in pairs or rows, about a middle.</summary>
static class Spacing
{
    /// <summary>Left and right, or near and far: what is built twice is built for each.</summary>
    public static ReadOnlySpan<int> Sides => [-1, 1];

    /// <summary>The middle of one of so many equal parts.</summary>
    public static float PartOf(int part, int parts, float length) => ((part + .5f) / parts - .5f) * length;

    /// <summary>One of the posts at both ends and between the parts: one more than there are parts.</summary>
    public static float PostOf(int post, int parts, float length) => (post / (float)parts - .5f) * length;
}
