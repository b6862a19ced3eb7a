using System.Collections.Concurrent;
using Newtonsoft.Json;

namespace Engine;

/// <summary>A player of the band, from <c>content/instruments</c>: layers whose curves run in seconds and count in times the note.</summary>
internal sealed class Instrument
{
    private static readonly ConcurrentDictionary<string, Instrument> known = [];

    /// <summary>Seconds that a note sounds at least: strings, bells, drums.</summary>
    public float rings;

    /// <summary>Seconds to die away afterwards.</summary>
    public float release = 0.1f;

    /// <summary>Seconds between the notes of a chord.</summary>
    public float strum;

    /// <summary>What its body adds: "hertz:share".</summary>
    public string body = "";
    public List<SoundLayer> layers = [];

    /// <exception cref="FormatException">There is none, or its file is wrong.</exception>
    public static Instrument Get(string name) => known.GetOrAdd(name, static name =>
    {
        string file = $"instruments/{name}.json";
        if (!ContentFiles.List("instruments", ".json").Contains(file) || ContentFiles.ReadText(file) is not { } text)
            throw new FormatException($"there is no instrument \"{name}\"");
        try
        {
            return Sounds.Parse<Instrument>(text);
        }
        catch (JsonException e)
        {
            throw new FormatException($"{file}: {e.Message}");
        }
    });

    /// <summary>Samples of a note that is held so long.</summary>
    public int Count(float held) => (int)((Math.Max(held, rings) + release) * AudioClip.Rate);

    /// <param name="sum">Gets the note; silent before.</param>
    /// <param name="samples">Room for one layer of it.</param>
    public void Make(Span<float> sum, Span<float> samples, float hertz, float held, bool isSoft, int seed)
    {
        float lasts = Math.Max(held, rings);
        foreach (var layer in layers)
        {
            layer.Make(samples, new(1, hertz, seed++));
            float factor = Loudness.Factor(layer.loud);
            for (int i = 0; i < sum.Length; i++)
                sum[i] += samples[i] * factor;
        }
        var dull = new Filter();
        int end = (int)(lasts * AudioClip.Rate);
        for (int i = 0; i < sum.Length; i++)
        {
            float left = i < end ? 1 : 1 - (float)(i - end) / (sum.Length - end);
            // Softer notes are duller.
            sum[i] = (isSoft && hertz > 1 ? dull.Low(sum[i], hertz * 6, 0) : sum[i]) * left * left;
        }
    }

    /// <param name="isRing">The end goes over into the beginning: its body still sounds there.</param>
    public void Resound(Span<float> samples, bool isRing)
    {
        if (body.Length == 0)
            return;
        float[][] tones = SoundLayer.Rows(body, 2);
        var filters = new Filter[tones.Length];
        for (int i = isRing ? -Math.Min(samples.Length, AudioClip.Rate / 4) : 0; i < samples.Length; i++)
        {
            float value = samples[i < 0 ? i + samples.Length : i], more = 0;
            for (int tone = 0; tone < tones.Length; tone++)
                more += filters[tone].Band(value + 1e-12f, tones[tone][0], tones[tone][0] * 0.15f) * tones[tone][1];
            if (i >= 0)
                samples[i] = value + more;
        }
    }
}
