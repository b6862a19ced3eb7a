namespace Engine;

public enum Wave : byte
{
    Sine,
    Triangle,
    Square,
    Saw,
    Noise,
}

/// <summary>
/// How a sound is made: layers of waves that are added up, or a <see cref="Song"/>. Curves run over the layer's length, 0..1:
/// <code>
/// { "seconds": 0.3, "layers": [
///   { "wave": "Noise", "level": "0:0 0.1:1 1:0", "lowPass": "0:900 0.3:4000 1:500" } ] }
/// </code>
/// </summary>
internal sealed class SoundRecipe
{
    public float seconds = 1;

    /// <summary>Loudest point of the finished sound.</summary>
    public float volume = 0.8f;

    /// <summary>How much room is heard, 0..1.</summary>
    public float room;
    public List<Layer> layers = [];
    public Song? song;

    internal sealed class Layer
    {
        public Wave wave;

        /// <summary>Hertz.</summary>
        public Curve pitch = new((0, 440));
        public Curve level = new((0, 1), (1, 0)) { IsStraight = true };
        public float volume = 1;

        /// <summary>Seconds until it begins.</summary>
        public float start;

        /// <summary>0 = to the end of the sound.</summary>
        public float seconds;

        /// <summary>Hertz above which it is dull.</summary>
        public Curve? lowPass;

        /// <summary>Hertz below which it is thin.</summary>
        public Curve? highPass;

        /// <summary>How much the edge of the filter rings, 0..1.</summary>
        public float ring;

        /// <summary>Trembling of the pitch: part of it, and times a second.</summary>
        public float vibrato;
        public float vibratoRate = 6;
    }

    public AudioClip ToClip(string name)
    {
        if (song is not null)
        {
            song.Check();
            return new(name, song.Length, () => song.Make(volume, room), isStereo: true);
        }
        if (layers.Count == 0)
            throw new FormatException("a sound needs layers or a song");
        float tail = room > 0 ? 0.6f : 0;
        return new(name, seconds + tail, () => Make(seconds + tail));
    }

    private float[] Make(float length)
    {
        var sum = new float[(int)(length * AudioClip.Rate)];
        int seed = 1;
        foreach (var layer in layers)
        {
            float layerLength = layer.seconds > 0 ? layer.seconds : seconds - layer.start;
            int first = (int)(layer.start * AudioClip.Rate), count = Math.Min((int)(layerLength * AudioClip.Rate), sum.Length - first);
            var oscillator = new Oscillator(layer.wave, seed++);
            var low = new Filter();
            var high = new Filter();
            for (int i = 0; i < count; i++)
            {
                float at = (float)i / count;
                float hertz = layer.pitch[at];
                if (layer.vibrato > 0)
                    hertz *= 1 + layer.vibrato * MathF.Sin(i * MathF.Tau * layer.vibratoRate / AudioClip.Rate);
                float value = oscillator.Next(hertz);
                if (layer.lowPass is not null)
                    value = low.Low(value, layer.lowPass[at], layer.ring);
                if (layer.highPass is not null)
                    value = high.High(value, layer.highPass[at], layer.ring);
                // Neither begins nor ends with a crack.
                float edge = Math.Min(1, Math.Min(i, count - 1 - i) / 64f);
                sum[first + i] += value * layer.level[at] * layer.volume * edge;
            }
        }
        if (room > 0)
            new Room().Add(sum, sum, room, isRing: false);
        Level(sum, volume);
        return sum;
    }

    /// <summary>Brings the loudest point to a level.</summary>
    public static void Level(float[] samples, float peak)
    {
        float loudest = 0;
        foreach (float sample in samples)
            loudest = Math.Max(loudest, Math.Abs(sample));
        if (loudest <= 0)
            return;
        for (int i = 0; i < samples.Length; i++)
            samples[i] *= peak / loudest;
    }
}
