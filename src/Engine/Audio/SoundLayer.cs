using System.Globalization;

namespace Engine;

public enum Wave : byte
{
    Sine,
    Triangle,
    Square,
    Saw,
    Noise,

    /// <summary>Plucked.</summary>
    String,

    /// <summary>A body with tones of its own: wood, metal, stone, skin.</summary>
    Struck,

    /// <summary>Many short tones at random: gravel, sparks, bubbles.</summary>
    Grains,
}

/// <summary>
/// One source of sound and what is done to it. In effects curves run over its length and count in hertz,
/// in instruments in seconds and in times the note.
/// </summary>
internal sealed class SoundLayer
{
    /// <summary>Samples that share one look at the curves.</summary>
    private const int Step = 16;

    public Wave wave;
    public Curve pitch = Curve.One;

    /// <summary>As heard: the wave gets the square of it.</summary>
    public Curve level = new((0, 1), (1, 0)) { IsStraight = true };

    /// <summary>Decibels against the other layers.</summary>
    public float loud;

    /// <summary>Seconds until it begins.</summary>
    public float start;

    /// <summary>0 = to the end of the sound. A string rings so long.</summary>
    public float seconds;

    /// <summary>Above it is dull.</summary>
    public Curve? lowPass;

    /// <summary>Below it is thin.</summary>
    public Curve? highPass;

    /// <summary>How much the edge of the filters rings, 0..1.</summary>
    public float ring;

    /// <summary>Roughness, 0..1.</summary>
    public float drive;

    /// <summary>Trembling of the pitch: part of it, times a second, and seconds until it begins.</summary>
    public float vibrato;
    public float vibratoRate = 6;
    public float vibratoAfter;

    /// <summary>The same wave several times, so many hundredths of a half tone apart.</summary>
    public int voices = 1;
    public float detune;

    /// <summary>A sine that bends this sine: its pitch against it; <see cref="amount"/> says how far.</summary>
    public float modulator;

    /// <summary>Strength of the modulator, or grains a second.</summary>
    public Curve amount = Curve.One;

    /// <summary>Periods of the wave in each grain.</summary>
    public float cycles = 6;

    /// <summary>Octaves that grains lie above or below the pitch.</summary>
    public float spread = 0.5f;

    /// <summary>Brightness of a plucked string, 0..1.</summary>
    public float bright = 0.6f;

    /// <summary>Tones of a struck body: "times the pitch:level:seconds".</summary>
    public string modes = "1:1:0.2";

    /// <summary>Gives the wave the formants of a voice: 0 u, 1 o, 2 a, 3 e, 4 i.</summary>
    public Curve? vowel;

    /// <summary>Size of the throat; 1 is a grown man's.</summary>
    public float size = 1;

    /// <param name="Pace">What a second is on the curves.</param>
    /// <param name="Unit">What 1 is in pitch and filters, in hertz.</param>
    public readonly record struct Playing(float Pace, float Unit, int Seed);

    public void Make(Span<float> samples, in Playing playing)
    {
        samples.Clear();
        switch (wave)
        {
            case Wave.String:
                Pluck(samples, playing);
                break;
            case Wave.Struck:
                Strike(samples, playing);
                break;
            case Wave.Grains:
                Scatter(samples, playing);
                break;
            default:
                Sing(samples, playing);
                break;
        }
        Shape(samples, playing);
    }

    /// <summary>Numbers written "a:b:c a:b:c".</summary>
    public static float[][] Rows(string text, int columns)
    {
        float[][] rows = [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(row => row.Split(':').Select(number => float.Parse(number, CultureInfo.InvariantCulture)).ToArray())];
        return rows.All(row => row.Length == columns) ? rows : throw new FormatException($"\"{text}\" needs {columns} numbers for each tone");
    }

    private float Hertz(int sample, in Playing playing)
    {
        float time = (float)sample / AudioClip.Rate, hertz = pitch[time * playing.Pace] * playing.Unit;
        if (vibrato == 0)
            return hertz;
        float much = vibratoAfter > 0 ? vibrato * Math.Clamp((time - vibratoAfter) / 0.3f, 0, 1) : vibrato;
        return hertz * (1 + much * MathF.Sin(time * MathF.Tau * vibratoRate));
    }

    private void Sing(Span<float> to, in Playing playing)
    {
        float each = 1 / MathF.Sqrt(voices);
        for (int voice = 0; voice < voices; voice++)
        {
            float apart = MathF.Pow(2, (voice - (voices - 1) / 2f) * detune / 1200), hertz = 0, depth = 0;
            var main = new Oscillator(wave, playing.Seed + voice * 77, voice * 0.37f);
            var bending = new Oscillator(Wave.Sine, 0);
            for (int i = 0; i < to.Length; i++)
            {
                if (i % Step == 0)
                {
                    hertz = Hertz(i, playing) * apart;
                    depth = modulator > 0 ? amount[i * playing.Pace / AudioClip.Rate] / MathF.Tau : 0;
                }
                to[i] += each * (modulator > 0 ? main.Next(hertz, depth * bending.Next(hertz * modulator)) : main.Next(hertz));
            }
        }
    }

    /// <summary>A delay line that feeds itself, and begins as a string drawn aside.</summary>
    private void Pluck(Span<float> to, in Playing playing)
    {
        float hertz = Math.Clamp(Hertz(0, playing), 20, AudioClip.Rate / 8f), period = AudioClip.Rate / hertz;
        float soft = 0.5f - 0.4f * bright;
        float[] line = new float[(int)(period - soft - 0.1f)];
        // What is left of a sample is made up for by an all-pass: else high strings are out of tune.
        float rest = period - soft - line.Length, pass = (1 - rest) / (1 + rest);
        float keeps = MathF.Pow(10, -3 / (hertz * (seconds > 0 ? seconds : 1)));
        int tones = Math.Min(40, (int)(AudioClip.Rate * 0.45f / hertz));
        for (int tone = 1; tone <= tones; tone++)
        {
            float loudness = MathF.Sin(tone * MathF.PI * 0.23f) / MathF.Pow(tone, 2 - bright);
            for (int i = 0; i < line.Length; i++)
                line[i] += loudness * MathF.Sin(tone * MathF.Tau * i / line.Length);
        }
        float before = 0, passedIn = 0, passedOut = 0;
        for (int i = 0, at = 0; i < to.Length; i++)
        {
            float now = to[i] = line[at], dull = now + (before - now) * soft;
            passedOut = pass * (dull - passedOut) + passedIn;
            (before, passedIn) = (now, dull);
            line[at] = passedOut * keeps;
            at = at + 1 == line.Length ? 0 : at + 1;
        }
    }

    private void Strike(Span<float> to, in Playing playing)
    {
        foreach (float[] mode in Rows(modes, 3))
        {
            var tone = new Oscillator(Wave.Sine, 0);
            float now = mode[1], keeps = MathF.Pow(10, -3 / (mode[2] * AudioClip.Rate)), hertz = 0;
            for (int i = 0; i < to.Length && now > 0.00001f; i++, now *= keeps)
            {
                if (i % Step == 0)
                    hertz = Hertz(i, playing) * mode[0];
                if (hertz > AudioClip.Rate * 0.45f)
                    break;
                to[i] += now * tone.Next(hertz);
            }
        }
    }

    private void Scatter(Span<float> to, in Playing playing)
    {
        var random = new Random(playing.Seed);
        float hertz = 0, chance = 0;
        for (int i = 0; i < to.Length; i++)
        {
            if (i % Step == 0)
                (hertz, chance) = (Hertz(i, playing), amount[i * playing.Pace / AudioClip.Rate] / AudioClip.Rate);
            if (random.NextSingle() >= chance)
                continue;
            float own = Math.Clamp(hertz * MathF.Pow(2, spread * (random.NextSingle() * 2 - 1)), 20, AudioClip.Rate * 0.45f);
            float now = 0.3f + 0.7f * random.NextSingle(), length = cycles / own * AudioClip.Rate, keeps = MathF.Exp(-5 / length);
            var grain = new Oscillator(Wave.Sine, 0);
            int end = Math.Min(to.Length, i + (int)length);
            for (int at = i; at < end; at++, now *= keeps)
                to[at] += now * grain.Next(own);
        }
    }

    /// <summary>Formants, filters, roughness and level.</summary>
    private void Shape(Span<float> samples, in Playing playing)
    {
        var (low, high, formants) = (new Filter(), new Filter(), new Formants());
        float lowEdge = 0, highEdge = 0, now = 0, then = 0, middle = 0;
        for (int i = 0; i < samples.Length; i++)
        {
            if (i % Step == 0)
            {
                float at = i * playing.Pace / AudioClip.Rate;
                (now, then) = (level[at], level[at + Step * playing.Pace / AudioClip.Rate]);
                (now, then) = (now * now, then * then);
                lowEdge = lowPass is null ? 0 : lowPass[at] * playing.Unit;
                highEdge = highPass is null ? 0 : highPass[at] * playing.Unit;
                if (vowel is not null)
                    formants.Open(vowel[at], size);
            }
            float value = samples[i];
            if (vowel is not null)
                value = formants.Next(value);
            if (lowPass is not null)
                value = low.Low(value, lowEdge, ring);
            if (highPass is not null)
                value = high.High(value, highEdge, ring);
            if (drive > 0)
            {
                // Lopsided waves would lie off the middle.
                value = MathF.Tanh(value * (1 + 6 * drive));
                middle += (value - middle) * 0.003f;
                value -= middle;
            }
            samples[i] = value * (now + (then - now) * (i % Step) / Step);
        }
    }
}
