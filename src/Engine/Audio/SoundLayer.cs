using System.Globalization;

namespace Engine;

public enum Wave : byte
{
    Sine,
    Triangle,
    Square,
    Saw,
    Noise,

    /// <summary>A plucked string.</summary>
    String,

    /// <summary>A struck object, such as a bell, a drum or a piece of wood.</summary>
    Struck,

    /// <summary>Many short tones at random times, for sounds such as gravel, sparks or bubbles.</summary>
    Grains,
}

/// <summary>
/// A sound source and its filters. For sound effects, curves run over the length of the layer, and frequencies are in hertz. For instruments, curves run in
/// seconds, and frequencies are multiples of the note's.
/// </summary>
internal sealed class SoundLayer
{
    /// <summary>Number of samples after which the curves are evaluated again.</summary>
    private const int Step = 16;

    public Wave wave;
    public Curve pitch = Curve.One;

    /// <summary>Perceived volume. The amplitude is its square.</summary>
    public Curve level = new((0, 1), (1, 0)) { IsStraight = true };

    /// <summary>Loudness in decibels, relative to the other layers.</summary>
    public float loud;

    /// <summary>Seconds until the layer starts.</summary>
    public float start;

    /// <summary>Length in seconds. 0 lasts until the end of the sound. A plucked string fades away within this time.</summary>
    public float seconds;

    /// <summary>Frequency above which the sound is muffled, or null for none.</summary>
    public Curve? lowPass;

    /// <summary>Frequency below which the sound is thinned out, or null for none.</summary>
    public Curve? highPass;

    /// <summary>Resonance (0 to 1) of both filters at their frequency.</summary>
    public float ring;

    /// <summary>Strength (0 to 1) of the distortion.</summary>
    public float drive;

    /// <summary>Depth of the vibrato as a fraction of the pitch, its rate per second, and the seconds until it starts.</summary>
    public float vibrato;
    public float vibratoRate = 6;
    public float vibratoAfter;

    /// <summary>Number of copies of the wave, and the distance between their pitches in hundredths of a semitone.</summary>
    public int voices = 1;
    public float detune;

    /// <summary>
    /// Pitch of a sine wave that modulates the layer, as a multiple of the layer's pitch. 0 for none. <see cref="amount"/> sets the strength.
    /// </summary>
    public float modulator;

    /// <summary>Strength of the modulator, or number of grains per second.</summary>
    public Curve amount = Curve.One;

    /// <summary>Number of periods of the wave in each grain.</summary>
    public float cycles = 6;

    /// <summary>Maximum difference in octaves between the pitch of a grain and that of the layer.</summary>
    public float spread = 0.5f;

    /// <summary>Brightness (0 to 1) of a plucked string.</summary>
    public float bright = 0.6f;

    /// <summary>Tones of a struck object, as a list of "multiple of the pitch:level:seconds".</summary>
    public string modes = "1:1:0.2";

    /// <summary>Makes the wave sound like a vowel: 0 is u, 1 is o, 2 is a, 3 is e, and 4 is i. Null for none.</summary>
    public Curve? vowel;

    /// <summary>Size of the throat for vowels. 1 is an adult man's.</summary>
    public float size = 1;

    /// <param name="Pace">Units per second on the time axis of the curves.</param>
    /// <param name="Unit">Frequency in hertz that a pitch or filter value of 1 stands for.</param>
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

    /// <summary>Parses rows of numbers, written as "a:b:c a:b:c".</summary>
    public static float[][] Rows(string text, int columns)
    {
        float[][] rows = [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(row => row.Split(':').Select(number => float.Parse(number, CultureInfo.InvariantCulture)).ToArray())];
        return rows.All(row => row.Length == columns)
            ? rows
            : throw new FormatException($"\"{text}\" must have {columns} numbers for each tone, separated by colons.");
    }

    private float Hertz(int sample, in Playing playing)
    {
        float time = (float)sample / AudioClip.Rate, hertz = pitch[time * playing.Pace] * playing.Unit;
        if (vibrato == 0)
            return hertz;
        float depth = vibratoAfter > 0 ? vibrato * Math.Clamp((time - vibratoAfter) / 0.3f, 0, 1) : vibrato;
        return hertz * (1 + depth * MathF.Sin(time * MathF.Tau * vibratoRate));
    }

    private void Sing(Span<float> to, in Playing playing)
    {
        float each = 1 / MathF.Sqrt(voices);
        for (int voice = 0; voice < voices; voice++)
        {
            float detuneFactor = MathF.Pow(2, (voice - (voices - 1) / 2f) * detune / 1200), hertz = 0, depth = 0;
            var main = new Oscillator(wave, playing.Seed + voice * 77, voice * 0.37f);
            var bending = new Oscillator(Wave.Sine, 0);
            for (int i = 0; i < to.Length; i++)
            {
                if (i % Step == 0)
                {
                    hertz = Hertz(i, playing) * detuneFactor;
                    depth = modulator > 0 ? amount[i * playing.Pace / AudioClip.Rate] / MathF.Tau : 0;
                }
                to[i] += each * (modulator > 0 ? main.Next(hertz, depth * bending.Next(hertz * modulator)) : main.Next(hertz));
            }
        }
    }

    /// <summary>
    /// Simulates a plucked string with a delay line that feeds back into itself. The line starts with the shape of the string at the moment it is released.
    /// </summary>
    private void Pluck(Span<float> to, in Playing playing)
    {
        float hertz = Math.Clamp(Hertz(0, playing), 20, AudioClip.Rate / 8f), period = AudioClip.Rate / hertz;
        float softness = 0.5f - 0.4f * bright;
        float[] line = new float[(int)(period - softness - 0.1f)];
        // An all-pass filter delays the wave by the remaining fraction of a sample. Otherwise high notes would be out of tune.
        float rest = period - softness - line.Length, pass = (1 - rest) / (1 + rest);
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
            float now = to[i] = line[at], dull = now + (before - now) * softness;
            passedOut = pass * (dull - passedOut) + passedIn;
            before = now;
            passedIn = dull;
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
            float grainHertz = Math.Clamp(hertz * MathF.Pow(2, spread * (random.NextSingle() * 2 - 1)), 20, AudioClip.Rate * 0.45f);
            float volume = 0.3f + 0.7f * random.NextSingle(), length = cycles / grainHertz * AudioClip.Rate, keeps = MathF.Exp(-5 / length);
            var grain = new Oscillator(Wave.Sine, 0);
            int end = Math.Min(to.Length, i + (int)length);
            for (int at = i; at < end; at++, volume *= keeps)
                to[at] += volume * grain.Next(grainHertz);
        }
    }

    /// <summary>Applies the formants, filters, distortion and volume.</summary>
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
                now *= now;
                then *= then;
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
                // Distortion moves the center of asymmetric waves away from 0, so move it back.
                value = MathF.Tanh(value * (1 + 6 * drive));
                middle += (value - middle) * 0.003f;
                value -= middle;
            }
            samples[i] = value * (now + (then - now) * (i % Step) / Step);
        }
    }
}
