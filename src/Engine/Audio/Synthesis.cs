namespace Engine;

/// <summary>Generates a wave of any pitch. Its edges are rounded, because sharp ones would add false tones.</summary>
internal struct Oscillator(Wave wave, int seed, float phase = 0)
{
    private float phase = phase % 1;
    private uint noise = (uint)seed * 2654435761u + 1;

    public float Next(float hertz)
    {
        if (wave == Wave.Noise)
        {
            noise ^= noise << 13;
            noise ^= noise >> 17;
            noise ^= noise << 5;
            return noise / (float)uint.MaxValue * 2 - 1;
        }
        float step = Math.Clamp(hertz / AudioClip.Rate, 0, 0.45f), now = phase;
        phase += step;
        phase -= MathF.Floor(phase);
        return wave switch
        {
            Wave.Triangle => 4 * MathF.Abs(now - 0.5f) - 1,
            Wave.Saw => 2 * now - 1 - Edge(now, step),
            Wave.Square => (now < 0.5f ? 1 : -1) + Edge(now, step) - Edge((now + 0.5f) % 1, step),
            _ => MathF.Sin(now * MathF.Tau),
        };
    }

    /// <summary>Returns the next sample of a sine wave whose phase is shifted by `push`.</summary>
    public float Next(float hertz, float push)
    {
        float now = phase + push;
        phase += Math.Clamp(hertz / AudioClip.Rate, 0, 0.45f);
        phase -= MathF.Floor(phase);
        return MathF.Sin(now * MathF.Tau);
    }

    /// <summary>Returns the correction that rounds off a jump in the wave over two samples.</summary>
    private static float Edge(float at, float step)
    {
        if (at < step)
        {
            at /= step;
            return at + at - at * at - 1;
        }
        if (at > 1 - step)
        {
            at = (at - 1) / step;
            return at * at + at + at + 1;
        }
        return 0;
    }
}

/// <summary>A low-pass, high-pass and band-pass filter. Its frequency can change while it runs.</summary>
internal struct Filter
{
    private float first;
    private float second;
    private float edge;
    private float g;

    public float Low(float value, float hertz, float ring) => Run(value, hertz, Width(ring)).Low;

    public float High(float value, float hertz, float ring) => Run(value, hertz, Width(ring)).High;

    /// <param name="width">Width of the band that passes, in hertz.</param>
    public float Band(float value, float hertz, float width) => Run(value, hertz, width / hertz).Band * width / hertz;

    private static float Width(float ring) => 1.414f * (1 - Math.Clamp(ring, 0, 0.97f));

    private (float Low, float Band, float High) Run(float value, float hertz, float k)
    {
        // Recalculate the tangent only if the frequency has changed audibly (by more than half a percent), because this is slow.
        if (MathF.Abs(hertz - edge) > edge * 0.005f)
        {
            edge = hertz;
            g = MathF.Tan(MathF.PI * Math.Clamp(hertz, 10, AudioClip.Rate * 0.45f) / AudioClip.Rate);
        }
        float a = 1 / (1 + g * (g + k));
        float rest = value - second;
        float band = a * first + g * a * rest;
        float low = second + g * band;
        first = 2 * band - first;
        second = 2 * low - second;
        return (low, band, value - k * band - low);
    }
}

/// <summary>The three resonances of a voice, which can move from one vowel to another.</summary>
internal struct Formants
{
    private static readonly float[][] vowels = [[300, 870, 2240], [450, 800, 2830], [730, 1090, 2440], [530, 1840, 2480], [270, 2290, 3010]];
    private Filter first;
    private Filter second;
    private Filter third;
    private float low;
    private float middle;
    private float high;

    public void Open(float vowel, float size)
    {
        vowel = Math.Clamp(vowel, 0, vowels.Length - 1);
        int from = Math.Min((int)vowel, vowels.Length - 2);
        float[] a = vowels[from], b = vowels[from + 1];
        low = float.Lerp(a[0], b[0], vowel - from) / size;
        middle = float.Lerp(a[1], b[1], vowel - from) / size;
        high = float.Lerp(a[2], b[2], vowel - from) / size;
    }

    public float Next(float value) =>
        first.Band(value, low, 90) + 0.7f * second.Band(value, middle, 110) + 0.35f * third.Band(value, high, 170);
}

/// <summary>The reverb of a room, made of several delay lines that feed back into themselves.</summary>
internal sealed class Reverb(int spread = 0)
{
    private static readonly int[] combs = [1557, 1617, 1491, 1422, 1277, 1356];
    private static readonly int[] passes = [225, 556, 441];

    /// <summary>Adds only the reverb, which is about as loud as the original sound.</summary>
    /// <param name="seconds">Seconds until the reverb is inaudible.</param>
    /// <param name="isLoop">Whether the samples loop. The reverb of their end is then also heard at their start.</param>
    /// <param name="wet">Receives the reverb. Pass a silent buffer.</param>
    public void Echo(ReadOnlySpan<float> from, Span<float> wet, float seconds, bool isLoop)
    {
        foreach (int length in combs)
            Comb(from, wet, new float[length + spread], MathF.Pow(10, -3f * length / (AudioClip.Rate * seconds)), isLoop);
        foreach (int length in passes)
            Pass(wet, new float[length + spread], isLoop);
    }

    private static void Comb(ReadOnlySpan<float> from, Span<float> wet, float[] line, float feedback, bool isLoop)
    {
        const float damping = 0.35f;
        float share = MathF.Sqrt((1 - feedback * feedback) / combs.Length);
        float dampedEcho = 0;
        int at = 0;
        for (int round = isLoop ? 0 : 1; round < 2; round++)
            for (int i = 0; i < from.Length; i++)
            {
                float echo = line[at];
                dampedEcho = echo * (1 - damping) + dampedEcho * damping;
                line[at] = from[i] + dampedEcho * feedback;
                at = at + 1 == line.Length ? 0 : at + 1;
                if (round == 1)
                    wet[i] += echo * share;
            }
    }

    private static void Pass(Span<float> wet, float[] line, bool isLoop)
    {
        int at = 0;
        // For a loop, first fill the delay line from the end of the samples.
        for (int i = isLoop ? -Math.Min(wet.Length, 12 * line.Length) : 0; i < wet.Length; i++)
        {
            float echo = line[at], value = wet[i < 0 ? i + wet.Length : i];
            line[at] = value + echo * 0.5f;
            if (i >= 0)
                wet[i] = echo - value;
            at = at + 1 == line.Length ? 0 : at + 1;
        }
    }
}
