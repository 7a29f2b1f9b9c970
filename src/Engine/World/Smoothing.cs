namespace Engine;

/// <summary>Moves values towards a target, fast at first and then slower. The path doesn't depend on the frame rate.</summary>
public static class Smoothing
{
    /// <summary>Returns the value after some time on its way to a target.</summary>
    /// <param name="rate">Speed: the value covers 63 % of the way in 1 / rate seconds, and 95 % in 3 / rate.</param>
    public static float Approach(float value, float target, float rate, float seconds) => value + (target - value) * Share(rate, seconds);

    /// <summary>Share of the way to the target that is covered in this time, to interpolate positions or several values.</summary>
    public static float Share(float rate, float seconds) => 1 - MathF.Exp(-rate * seconds);
}
