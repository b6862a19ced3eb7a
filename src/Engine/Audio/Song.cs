using System.Globalization;

namespace Engine;

/// <summary>
/// Music as note patterns, made to go round without a seam: what still sounds at the end is heard at the beginning.
/// A part is text: notes with their length in beats, "E4:2 G4 - C3+E3+G3:4"; + joins a chord, - is a rest, a length holds until the next one,
/// and a part shorter than the song begins again. <c>"4x[ ... ]"</c> repeats.
/// </summary>
internal sealed class Song
{
    /// <summary>Beats a minute.</summary>
    public float tempo = 100;
    public int beats = 64;
    public Dictionary<string, Instrument> instruments = [];
    public List<Part> parts = [];

    public double Length => beats * 60.0 / tempo;

    internal sealed class Part
    {
        public string instrument = "";
        public float volume = 1;

        /// <summary>−1 = left, 1 = right.</summary>
        public float side;

        /// <summary>Beats until it begins in each round.</summary>
        public float start;
        public string notes = "";
    }

    /// <summary>Times in seconds.</summary>
    internal sealed class Instrument
    {
        public Wave wave = Wave.Triangle;
        public float attack = 0.01f;

        /// <summary>Until only <see cref="sustain"/> is left.</summary>
        public float decay = 0.3f;
        public float sustain = 0.5f;
        public float release = 0.2f;

        /// <summary>Edge of the filter as a multiple of the note, at the attack and when it has settled.</summary>
        public float bright = 8;
        public float dark = 3;

        /// <summary>Further waves beside the first: how far apart, in hundredths of a half tone.</summary>
        public float detune;

        /// <summary>Share of the same note an octave higher.</summary>
        public float octave;
        public float vibrato;

        /// <summary>Pitch falls to the note from so many times of it: drums.</summary>
        public float drop = 1;
    }

    private readonly record struct Note(double Start, double Length, float Hertz, float Strength);

    /// <summary>Finds mistakes in the text before anybody wants to hear it.</summary>
    /// <exception cref="FormatException">Says what is wrong.</exception>
    public void Check()
    {
        foreach (var part in parts)
        {
            if (!instruments.ContainsKey(part.instrument))
                throw new FormatException($"there is no instrument \"{part.instrument}\"");
            if (Pattern(part.notes).Sum(p => p.Beats) <= 0)
                throw new FormatException($"the part of \"{part.instrument}\" has no notes");
        }
    }

    public float[] Make(float volume, float room)
    {
        int count = (int)(Length * AudioClip.Rate);
        var left = new float[count];
        var right = new float[count];
        var single = new float[AudioClip.Rate * 16];
        foreach (var part in parts)
        {
            var instrument = instruments[part.instrument];
            float angle = (part.side + 1) * MathF.PI / 4;
            var (toRight, toLeft) = MathF.SinCos(angle);
            int seed = 1;
            foreach (var note in Read(part))
            {
                int length = Sound(instrument, note, single, seed++);
                int first = (int)(note.Start * AudioClip.Rate);
                for (int i = 0; i < length; i++)
                {
                    int at = (first + i) % count;
                    left[at] += single[i] * toLeft * part.volume;
                    right[at] += single[i] * toRight * part.volume;
                }
            }
        }
        if (room > 0)
        {
            new Room().Add(left, left, room, isRing: true);
            new Room(23).Add(right, right, room, isRing: true);
        }
        var both = new float[count * 2];
        for (int i = 0; i < count; i++)
            (both[i * 2], both[i * 2 + 1]) = (left[i], right[i]);
        SoundRecipe.Level(both, volume);
        return both;
    }

    private static int Sound(Instrument instrument, Note note, float[] to, int seed)
    {
        int held = (int)(note.Length * AudioClip.Rate);
        int length = Math.Min(held + (int)(instrument.release * AudioClip.Rate), to.Length);
        var main = new Oscillator(instrument.wave, seed);
        var beside = new Oscillator(instrument.wave, seed + 77);
        var above = new Oscillator(instrument.wave, seed + 177);
        var filter = new Filter();
        float detune = MathF.Pow(2, instrument.detune / 1200);
        float level = 0, atRelease = 0;
        for (int i = 0; i < length; i++)
        {
            float time = (float)i / AudioClip.Rate;
            float settled = 1 - MathF.Exp(-Math.Max(0, time - instrument.attack) * 3 / Math.Max(0.001f, instrument.decay));
            if (i < held)
                atRelease = level = time < instrument.attack ? time / instrument.attack : 1 + (instrument.sustain - 1) * settled;
            else
            {
                float left = 1 - (float)(i - held) / (length - held);
                level = atRelease * left * left;
            }
            float hertz = note.Hertz * (1 + instrument.vibrato * settled * MathF.Sin(time * MathF.Tau * 5));
            if (instrument.drop != 1)
                hertz *= 1 + (instrument.drop - 1) * MathF.Exp(-time * 40);
            float value = main.Next(hertz);
            if (instrument.detune > 0)
                value = (value + beside.Next(hertz * detune)) * 0.6f;
            if (instrument.octave > 0)
                value += above.Next(hertz * 2) * instrument.octave;
            float edge = note.Hertz * (instrument.bright + (instrument.dark - instrument.bright) * settled);
            to[i] = filter.Low(value, edge, 0.1f) * level * note.Strength;
        }
        return length;
    }

    /// <summary>All notes of a part over the whole song.</summary>
    private IEnumerable<Note> Read(Part part)
    {
        double beat = 60 / tempo;
        var pattern = Pattern(part.notes);
        double patternLength = pattern.Sum(p => p.Beats);
        for (double round = part.start; round < beats - 0.001; round += patternLength)
        {
            double at = round;
            foreach (var (notes, length) in pattern)
            {
                if (at >= beats - 0.001)
                    break;
                foreach (float hertz in notes)
                    yield return new(at * beat, length * beat * 0.96, hertz, at % 4 < 0.01 ? 1 : 0.88f);
                at += length;
            }
        }
    }

    private static List<(List<float> Notes, double Beats)> Pattern(string text)
    {
        var read = new List<(List<float>, double)>();
        double length = 1;
        foreach (string token in Unroll(text).Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries))
        {
            int colon = token.IndexOf(':');
            if (colon >= 0)
                length = double.Parse(token[(colon + 1)..], CultureInfo.InvariantCulture);
            string notes = colon >= 0 ? token[..colon] : token;
            read.Add((notes == "-" ? [] : [.. notes.Split('+').Select(Hertz)], length));
        }
        return read;
    }

    private static string Unroll(string text)
    {
        for (int open = text.LastIndexOf('['); open > 0; open = text.LastIndexOf('['))
        {
            int close = text.IndexOf(']', open), from = text.LastIndexOf(' ', open) + 1;
            if (close < 0 || !int.TryParse(text[from..open].TrimEnd('x'), out int times))
                throw new FormatException("a repeated passage is written 4x[ ... ]");
            text = text[..from] + string.Concat(Enumerable.Repeat(text[(open + 1)..close] + " ", times)) + text[(close + 1)..];
        }
        return text;
    }

    /// <summary>"A4" is 440; "C#3", "Bb2".</summary>
    private static float Hertz(string note)
    {
        int tone = note.Length > 1 ? "C D EF G A B".IndexOf(note[0]) : -1;
        int shift = tone < 0 || note[0] == ' ' ? 0 : note[1] == '#' ? 1 : note[1] == 'b' ? -1 : 0;
        if (tone < 0 || note[0] == ' ' || !int.TryParse(note.AsSpan(shift == 0 ? 1 : 2), out int octave))
            throw new FormatException($"\"{note}\" is no note; C4, F#3 and Bb2 are");
        return 440 * MathF.Pow(2, (tone + shift - 9) / 12f + octave - 4);
    }
}
