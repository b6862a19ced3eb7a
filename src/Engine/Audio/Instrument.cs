using System.Collections.Concurrent;
using Newtonsoft.Json;

namespace Engine;

/// <summary>
/// An instrument for songs, read from <c>content/instruments</c>. The curves of its layers are timed in seconds, and their frequencies are multiples
/// of the note's frequency.
/// </summary>
internal sealed class Instrument
{
    private static readonly ConcurrentDictionary<string, Instrument> cache = [];

    /// <summary>Minimum length of a note in seconds, for instruments that keep ringing, such as strings, bells and drums.</summary>
    public float rings;

    /// <summary>How long a note takes to fade out at its end, in seconds.</summary>
    public float release = 0.1f;

    /// <summary>Seconds between the notes of a chord.</summary>
    public float strum;

    /// <summary>Resonances of the instrument's body, as a list of "hertz:share".</summary>
    public string body = "";
    public List<SoundLayer> layers = [];

    /// <exception cref="FormatException">There is no such instrument, or its file is invalid.</exception>
    public static Instrument Get(string name) => cache.GetOrAdd(name, static name =>
    {
        string file = $"instruments/{name}.json";
        if (!ContentFiles.List("instruments", ".json").Contains(file) || ContentFiles.ReadText(file) is not { } text)
            throw new FormatException($"There is no instrument \"{name}\".");
        try
        {
            return Sounds.Parse<Instrument>(text);
        }
        catch (JsonException e)
        {
            throw new FormatException($"{file}: {e.Message}");
        }
    });

    /// <summary>Returns the number of samples of a note that is held for the given number of seconds.</summary>
    public int Count(float noteSeconds) => (int)((Math.Max(noteSeconds, rings) + release) * AudioClip.Rate);

    /// <param name="sum">Receives the note. Pass a silent buffer.</param>
    /// <param name="samples">Temporary buffer for one layer of the note.</param>
    public void Make(Span<float> sum, Span<float> samples, float hertz, float noteSeconds, bool isSoft, int seed)
    {
        float seconds = Math.Max(noteSeconds, rings);
        foreach (var layer in layers)
        {
            layer.Make(samples, new(1, hertz, seed++));
            float factor = Loudness.Factor(layer.loud);
            for (int i = 0; i < sum.Length; i++)
                sum[i] += samples[i] * factor;
        }
        var filter = new Filter();
        int end = (int)(seconds * AudioClip.Rate);
        for (int i = 0; i < sum.Length; i++)
        {
            float remaining = i < end ? 1 : 1 - (float)(i - end) / (sum.Length - end);
            // Soft notes also sound duller.
            sum[i] = (isSoft && hertz > 1 ? filter.Low(sum[i], hertz * 6, 0) : sum[i]) * remaining * remaining;
        }
    }

    /// <param name="isLoop">Whether the samples loop. The resonance of their end is then also heard at their start.</param>
    public void Resound(Span<float> samples, bool isLoop)
    {
        if (body.Length == 0)
            return;
        float[][] tones = SoundLayer.Rows(body, 2);
        var filters = new Filter[tones.Length];
        for (int i = isLoop ? -Math.Min(samples.Length, AudioClip.Rate / 4) : 0; i < samples.Length; i++)
        {
            float value = samples[i < 0 ? i + samples.Length : i], resonance = 0;
            for (int tone = 0; tone < tones.Length; tone++)
                resonance += filters[tone].Band(value + 1e-12f, tones[tone][0], tones[tone][0] * 0.15f) * tones[tone][1];
            if (i >= 0)
                samples[i] = value + resonance;
        }
    }
}
