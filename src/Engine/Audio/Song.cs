using System.Globalization;
using System.Text.RegularExpressions;

namespace Engine;

/// <summary>
/// A piece of music made of note patterns. It loops without a gap: notes that still sound at the end continue at the start.
/// A part is a text with notes and their lengths in beats, such as "E4:2 G4 - C3+E3+G3:4". + joins the notes of a chord, - is a rest, and x is a note without
/// pitch. ! makes a note louder and ? makes it softer. A length applies until the next one. A part that is shorter than the song repeats.
/// <c>"4x[ ... ]"</c> repeats a passage, and <c>$name</c> inserts one of the phrases.
/// </summary>
internal sealed partial class Song
{
    /// <summary>Beats per minute.</summary>
    public float tempo = 100;
    public int beats = 64;

    /// <summary>Seconds added after the last beat, so that the final notes can fade away. 0 for a song that loops.</summary>
    public float ends;
    public Dictionary<string, string> phrases = [];
    public List<Part> parts = [];

    public double Length => beats * 60.0 / tempo + ends;

    /// <summary>Number of samples in each channel.</summary>
    public int Count => (int)(Length * AudioClip.Rate);

    internal sealed class Part
    {
        public string instrument = "";

        /// <summary>Loudness in decibels, relative to the melody.</summary>
        public float loud;

        /// <summary>Position between the speakers: −1 is left, 1 is right.</summary>
        public float side;

        /// <summary>How far the notes of a chord are spread to the left and right.</summary>
        public float width;

        /// <summary>Factor for the reverb.</summary>
        public float far = 1;

        /// <summary>Factor for the volume at each beat of the song.</summary>
        public Curve swell = Curve.One;
        public string notes = "";
    }

    private readonly record struct Note(double Start, float Length, float Hertz, float Strength, float Side);

    private readonly record struct Chord(List<float> Notes, double Beats, float Strength);

    /// <summary>Finds mistakes in the song when it is loaded instead of when it is played.</summary>
    /// <exception cref="FormatException">The song contains a mistake.</exception>
    public void Check()
    {
        foreach (var part in parts)
        {
            _ = Instrument.Get(part.instrument);
            if (Pattern(part.notes).Sum(chord => chord.Beats) <= 0)
                throw new FormatException($"The part for \"{part.instrument}\" has no notes.");
        }
    }

    /// <summary>Synthesizes the song in several pieces. The samples alternate between left and right.</summary>
    public IEnumerable<short[]> Make(float loud, float room, float echo)
    {
        int count = Count;
        using SampleBuffer left = new(count), right = new(count), farLeft = new(count), farRight = new(count), ownLeft = new(count), ownRight = new(count);
        SampleBuffer[] near = [left, right], far = [farLeft, farRight], own = [ownLeft, ownRight];
        foreach (var part in parts)
        {
            var instrument = Instrument.Get(part.instrument);
            Play(part, instrument, own);
            foreach (var side in own)
                instrument.Resound(side.Samples, isLoop: ends == 0);
            float heard = Loudness.Whole(ownLeft.Samples, ownRight.Samples);
            float factor = heard <= Loudness.Silence ? 0 : Loudness.Factor(part.loud - heard);
            for (int side = 0; side < 2; side++)
            {
                Span<float> from = own[side].Samples, dry = near[side].Samples, wet = far[side].Samples;
                for (int i = 0; i < count; i++)
                {
                    float value = from[i] * factor;
                    dry[i] += value;
                    wet[i] += value * part.far;
                }
            }
        }
        for (int side = 0; side < 2 && room > 0; side++)
        {
            Span<float> dry = near[side].Samples, wet = own[side].Samples;
            wet.Clear();
            new Reverb(side * 23).Echo(far[side].Samples, wet, echo, isLoop: ends == 0);
            for (int i = 0; i < count; i++)
                dry[i] += wet[i] * room;
        }
        float gain = Loudness.Factor(loud + (ends > 0 ? Loudness.SwordHit - Loudness.Loudest(left.Samples, right.Samples)
            : Loudness.Music - Loudness.Whole(left.Samples, right.Samples)));
        const int pieceLength = 1 << 14;
        for (int first = 0; first < count; first += pieceLength)
        {
            short[] both = new short[Math.Min(pieceLength, count - first) * 2];
            for (int side = 0; side < 2; side++)
            {
                var samples = near[side].Samples[first..];
                for (int i = 0; i < both.Length / 2; i++)
                {
                    // Fade out the last tenth of a second of a song that doesn't loop.
                    float leaves = ends > 0 ? Math.Min(1, (count - 1 - first - i) / (AudioClip.Rate * 0.1f)) : 1;
                    both[i * 2 + side] = AudioClip.ToSample(Loudness.Round(samples[i] * gain) * leaves);
                }
            }
            yield return both;
        }
    }

    private void Play(Part part, Instrument instrument, SampleBuffer[] to)
    {
        Span<float> left = to[0].Samples, right = to[1].Samples;
        left.Clear();
        right.Clear();
        int count = left.Length;
        var random = new Random(part.notes.Length);
        // Equal notes are synthesized only once.
        var noteRanges = new Dictionary<(float Hertz, float Length, int Take, bool IsSoft), Range>();
        var notes = Read(part, instrument.strum).ToList();
        int totalLength = 0, maxLength = 0;
        for (int i = 0; i < notes.Count; i++)
            if (noteRanges.TryAdd(KeyOf(notes[i], i), default))
                (totalLength, maxLength) = (totalLength + instrument.Count(notes[i].Length), Math.Max(maxLength, instrument.Count(notes[i].Length)));
        noteRanges.Clear();
        using SampleBuffer tape = new(totalLength), layer = new(maxLength);
        int used = 0;
        for (int number = 0; number < notes.Count; number++)
        {
            var note = notes[number];
            var key = KeyOf(note, number);
            if (!noteRanges.TryGetValue(key, out var place))
            {
                int length = instrument.Count(note.Length);
                noteRanges[key] = place = used..(used += length);
                instrument.Make(tape.Samples[place], layer.Samples[..length], note.Hertz, note.Length, key.IsSoft, number + 1);
            }
            var samples = tape.Samples[place];
            // Vary the volume and the timing slightly, as a musician would.
            float strength = note.Strength * (1 + 0.06f * (random.NextSingle() * 2 - 1));
            int first = (int)((note.Start + 0.006 * (random.NextDouble() * 2 - 1)) * AudioClip.Rate);
            if (first < 0)
                first = ends > 0 ? 0 : first + count;
            var (toRight, toLeft) = MathF.SinCos((Math.Clamp(note.Side, -1, 1) + 1) * MathF.PI / 4);
            int end = ends > 0 ? Math.Min(samples.Length, count - first) : samples.Length;
            for (int i = 0, at = first % count; i < end; i++)
            {
                float value = samples[i] * strength;
                left[at] += value * toLeft;
                right[at] += value * toRight;
                at = at + 1 == count ? 0 : at + 1;
            }
        }

        static (float Hertz, float Length, int Take, bool IsSoft) KeyOf(in Note note, int number) =>
            (note.Hertz, MathF.Round(note.Length, 2), number % 2, note.Strength < 0.7f);
    }

    /// <summary>Returns all notes of a part for the whole song.</summary>
    private IEnumerable<Note> Read(Part part, float strum)
    {
        double beat = 60 / tempo;
        var pattern = Pattern(part.notes);
        double patternLength = pattern.Sum(chord => chord.Beats);
        for (double start = 0; start < beats - 0.001; start += patternLength)
        {
            double at = start;
            foreach (var (notes, length, strength) in pattern)
            {
                if (at >= beats - 0.001)
                    break;
                float accent = at % 4 < 0.01 ? 1 : at % 1 < 0.01 ? 0.88f : 0.8f;
                for (int i = 0; i < notes.Count; i++)
                {
                    float side = notes.Count > 1 ? part.width * (2f * i / (notes.Count - 1) - 1) : 0;
                    yield return new(
                        at * beat + i * strum, (float)(length * beat * 0.96), notes[i], accent * strength * part.swell[(float)at], part.side + side);
                }
                at += length;
            }
        }
    }

    private List<Chord> Pattern(string text)
    {
        var read = new List<Chord>();
        double length = 1;
        for (int depth = 0; depth < 5 && text.Contains('$'); depth++)
            text = Phrase().Replace(text, name => phrases.TryGetValue(name.Groups[1].Value, out string? phrase) ? phrase
                : throw new FormatException($"There is no phrase \"{name.Groups[1].Value}\" in this song."));
        foreach (string token in Unroll(text).Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries))
        {
            int colon = token.IndexOf(':');
            if (colon >= 0)
                length = double.Parse(token[(colon + 1)..], CultureInfo.InvariantCulture);
            string notes = colon >= 0 ? token[..colon] : token;
            float strength = notes.Contains('!') ? 1.25f : notes.Contains('?') ? 0.6f : 1;
            notes = notes.Replace("!", "").Replace("?", "");
            read.Add(new(notes == "-" ? [] : [.. notes.Split('+').Select(Hertz)], length, strength));
        }
        return read;
    }

    [GeneratedRegex(@"\$(\w+)")]
    private static partial Regex Phrase();

    private static string Unroll(string text)
    {
        for (int open = text.LastIndexOf('['); open > 0; open = text.LastIndexOf('['))
        {
            int close = text.IndexOf(']', open), from = text.LastIndexOf(' ', open) + 1;
            if (close < 0 || !int.TryParse(text[from..open].TrimEnd('x'), out int times))
                throw new FormatException("Invalid repeated passage. Write it like this: 4x[ C4 E4 ]");
            text = text[..from] + string.Concat(Enumerable.Repeat(text[(open + 1)..close] + " ", times)) + text[(close + 1)..];
        }
        return text;
    }

    /// <summary>
    /// Returns the frequency of a note, such as "A4" (440 Hz), "C#3" or "Bb2". For a note without pitch ("x") it is 1, so the instrument's frequencies are in
    /// hertz.
    /// </summary>
    private static float Hertz(string note)
    {
        if (note == "x")
            return 1;
        int tone = note.Length > 1 ? "C D EF G A B".IndexOf(note[0]) : -1;
        int shift = tone < 0 || note[0] == ' ' ? 0 : note[1] == '#' ? 1 : note[1] == 'b' ? -1 : 0;
        if (tone < 0 || note[0] == ' ' || !int.TryParse(note.AsSpan(shift == 0 ? 1 : 2), out int octave))
            throw new FormatException($"\"{note}\" isn't a note. Expected a note such as C4, F#3 or Bb2.");
        return 440 * MathF.Pow(2, (tone + shift - 9) / 12f + octave - 4);
    }
}
