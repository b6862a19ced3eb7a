namespace Engine;

/// <summary>A wave at any pitch, without the hard edges that would ring falsely.</summary>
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

    /// <summary>A sine pushed out of its place.</summary>
    public float Next(float hertz, float push)
    {
        float now = phase + push;
        phase += Math.Clamp(hertz / AudioClip.Rate, 0, 0.45f);
        phase -= MathF.Floor(phase);
        return MathF.Sin(now * MathF.Tau);
    }

    /// <summary>Rounds a jump off over two samples.</summary>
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

/// <summary>Takes away what lies above or below an edge, which may move.</summary>
internal struct Filter
{
    private float first;
    private float second;
    private float edge;
    private float g;

    public float Low(float value, float hertz, float ring) => Run(value, hertz, Width(ring)).Low;

    public float High(float value, float hertz, float ring) => Run(value, hertz, Width(ring)).High;

    /// <param name="width">Of what is let through, in hertz.</param>
    public float Band(float value, float hertz, float width) => Run(value, hertz, width / hertz).Band * width / hertz;

    private static float Width(float ring) => 1.414f * (1 - Math.Clamp(ring, 0, 0.97f));

    private (float Low, float Band, float High) Run(float value, float hertz, float k)
    {
        // The tangent is dear, and nobody hears a two hundredth.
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

/// <summary>Three resonances that move from vowel to vowel.</summary>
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

/// <summary>The echo of a room: a handful of delays that feed themselves.</summary>
internal sealed class Reverb(int spread = 0)
{
    private static readonly int[] combs = [1557, 1617, 1491, 1422, 1277, 1356];
    private static readonly int[] passes = [225, 556, 441];

    /// <summary>Only what comes back, about as strong as what is given.</summary>
    /// <param name="seconds">Until nothing is heard any more.</param>
    /// <param name="isRing">The end goes over into the beginning: what still echoes there is heard here.</param>
    /// <param name="wet">Gets it; silent before.</param>
    public void Echo(ReadOnlySpan<float> from, Span<float> wet, float seconds, bool isRing)
    {
        foreach (int length in combs)
            Comb(from, wet, new float[length + spread], MathF.Pow(10, -3f * length / (AudioClip.Rate * seconds)), isRing);
        foreach (int length in passes)
            Pass(wet, new float[length + spread], isRing);
    }

    private static void Comb(ReadOnlySpan<float> from, Span<float> wet, float[] line, float feedback, bool isRing)
    {
        const float damping = 0.35f;
        float share = MathF.Sqrt((1 - feedback * feedback) / combs.Length);
        float soft = 0;
        int at = 0;
        for (int round = isRing ? 0 : 1; round < 2; round++)
            for (int i = 0; i < from.Length; i++)
            {
                float echo = line[at];
                soft = echo * (1 - damping) + soft * damping;
                line[at] = from[i] + soft * feedback;
                at = at + 1 == line.Length ? 0 : at + 1;
                if (round == 1)
                    wet[i] += echo * share;
            }
    }

    private static void Pass(Span<float> wet, float[] line, bool isRing)
    {
        int at = 0;
        // By then the line holds what it would hold if the end had been heard.
        for (int i = isRing ? -Math.Min(wet.Length, 12 * line.Length) : 0; i < wet.Length; i++)
        {
            float echo = line[at], value = wet[i < 0 ? i + wet.Length : i];
            line[at] = value + echo * 0.5f;
            if (i >= 0)
                wet[i] = echo - value;
            at = at + 1 == line.Length ? 0 : at + 1;
        }
    }
}
