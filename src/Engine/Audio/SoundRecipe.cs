namespace Engine;

/// <summary>
/// Describes how a sound is synthesized: as the sum of several layers, or as a <see cref="Song"/>. Curves run over the length of the layer, from 0 to 1:
/// <code>
/// { "seconds": 0.3, "loud": -2, "takes": 4, "vary": 1.5, "layers": [
///   { "wave": "Noise", "level": "0:0 0.1:1 1:0", "lowPass": "0:900 0.3:4000 1:500" } ] }
/// </code>
/// </summary>
internal sealed class SoundRecipe
{
    public float seconds = 1;

    /// <summary>Loudness in decibels, relative to a sword hit or, for songs that loop, to other music.</summary>
    public float loud;

    /// <summary>
    /// How many decibels other sounds are lowered during the first half of this sound. For sounds that the player must not miss. They don't lower each other.
    /// </summary>
    public float clears;

    /// <summary>Strength (0 to 1) of the reverb, and its length in seconds.</summary>
    public float room;
    public float echo = 0.6f;

    /// <summary>Number of variants, and the maximum difference in semitones between their pitches and that of the recipe.</summary>
    public int takes = 1;
    public float vary;
    public List<SoundLayer> layers = [];
    public Song? song;

    private float Length => seconds + (room > 0 ? echo : 0);

    /// <param name="text">The text that the recipe was read from.</param>
    public AudioClip ToClip(string name, string text)
    {
        if (song is not null)
        {
            song.Check();
            return new(name, song.Length, 1, _ => MusicCache.Get(name, text, song.Count * 2, () => song.Make(loud, room, echo)), isStereo: true);
        }
        if (layers.Count == 0)
            throw new FormatException("A sound needs `layers` or a `song`.");
        foreach (var layer in layers)
            SoundLayer.Rows(layer.modes, 3);
        return new(name, Length, takes, Make) { Clears = clears };
    }

    private Recording Make(int take)
    {
        var random = new Random(take + 1);
        float shift = takes > 1 ? MathF.Pow(2, vary * (2f * take / (takes - 1) - 1) / 12) : 1;
        // If the pitch hardly varies, the sound is musical, so keep its other random variations small as well.
        float variation = Math.Min(1, vary / 1.5f);
        float[] sum = new float[(int)(Length * AudioClip.Rate)];
        foreach (var layer in layers)
        {
            float length = layer.seconds > 0 ? layer.seconds : seconds - layer.start;
            int first = (int)(layer.start * (1 + 0.1f * Chance()) * AudioClip.Rate);
            int count = Math.Min((int)(length * AudioClip.Rate), sum.Length - first);
            float[] samples = new float[Math.Max(0, count)];
            layer.Make(samples, new(1 / length, shift * (1 + 0.02f * Chance()), random.Next()));
            // Fade the layer in and out within a few samples. An abrupt start or end would click.
            for (int i = 0; i < count; i++)
                samples[i] *= Math.Min(1, Math.Min(i / 8f, (count - 1 - i) / 64f));
            float heard = Loudness.Loudest(samples);
            if (heard <= Loudness.Silence)
                continue;
            float factor = Loudness.Factor(layer.loud + Chance() - heard);
            for (int i = 0; i < count; i++)
                sum[first + i] += samples[i] * factor;
        }
        if (room > 0)
        {
            float[] wet = new float[sum.Length];
            new Reverb().Echo(sum, wet, echo, isLoop: false);
            for (int i = 0; i < sum.Length; i++)
                sum[i] += wet[i] * room;
        }
        // Measure both channels, because both speakers play the sound.
        float gain = Loudness.Factor(Loudness.SwordHit + loud - Loudness.Loudest(sum, sum));
        int end = sum.Length;
        while (end > 0 && MathF.Abs(sum[end - 1] * gain) < 0.0005f)
            end--;
        short[] result = new short[end];
        for (int i = 0; i < end; i++)
            result[i] = AudioClip.ToSample(Loudness.Round(sum[i] * gain) * Math.Min(1, (end - i) / 64f));
        return new(result);

        float Chance() => variation * (random.NextSingle() * 2 - 1);
    }
}
