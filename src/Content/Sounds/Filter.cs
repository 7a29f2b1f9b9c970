using Engine.Sound;

namespace Content.Sounds;

/// <summary>A low-pass, band-pass or high-pass filter with 12 dB per octave. Its cutoff can change at any time.</summary>
struct Filter
{
    float a1, a2, a3, damping, state1, state2;

    public Filter(float hertz, float resonance = .7f) => Set(hertz, resonance);

    public float Low { get; private set; }
    public float Middle { get; private set; }
    public float High { get; private set; }

    public void Set(float hertz, float resonance = .7f)
    {
        float g = MathF.Tan(MathF.PI * Math.Clamp(hertz, 10, SoundClip.SampleRate * .45f) / SoundClip.SampleRate);
        damping = 1 / resonance;
        a1 = 1 / (1 + g * (g + damping));
        (a2, a3) = (g * a1, g * g * a1);
    }

    public void Step(float x)
    {
        float rest = x - state2;
        Middle = a1 * state1 + a2 * rest;
        Low = state2 + a2 * state1 + a3 * rest;
        High = x - damping * Middle - Low;
        state1 = 2 * Middle - state1;
        state2 = 2 * Low - state2;
    }
}
