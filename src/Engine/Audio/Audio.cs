namespace Engine;

/// <summary>A clip that is being played.</summary>
public sealed class Voice
{
    internal Voice(AudioSource source, AudioClip clip, bool loops)
    {
        Source = source;
        Clip = clip;
        Loops = loops;
    }

    public AudioSource Source { get; }

    public AudioClip Clip { get; }

    public bool Loops { get; internal set; }

    /// <summary>Final volume. 1 is the volume of the recording.</summary>
    public float Volume { get; internal set; }

    public float Pitch { get; internal set; } = 1;

    public bool IsPaused { get; internal set; }

    /// <summary>Whether the clip was stopped before its end.</summary>
    public bool IsStopped { get; internal set; }

    /// <summary>Current position in the clip, in seconds.</summary>
    public double Position { get; internal set; }

    internal float OwnVolume = 1;

    /// <summary>Current position of the mixer in the clip, in samples.</summary>
    internal double Cursor;
    internal float MixedVolume;
    internal Recording Recording = new([]);

    /// <summary>Reads music from disk. Null for clips in memory.</summary>
    internal MusicReader? Reader;

    internal int Length => Recording.Count / (Clip.IsStereo ? 2 : 1);
}

/// <summary>Keeps track of all clips that are playing. They continue while the game is paused.</summary>
public static class Audio
{
    /// <summary>Maximum number of clips that play at the same time. To start another one, the least important one is stopped.</summary>
    private const int MaxVoices = 48;
    private const int MaxPlayed = 1000;
    private static readonly List<Voice> voices = [];
    private static readonly List<(string Clip, float Volume, float Pitch)> played = [];

    public static IReadOnlyList<Voice> Voices => voices;

    /// <summary>The most recently started clips, oldest first. For tests.</summary>
    public static IReadOnlyList<(string Clip, float Volume, float Pitch)> Played => played;

    /// <summary>Whether there is a sound device. Only then are clips synthesized while they load.</summary>
    public static bool HasDevice { get; set; }

    /// <summary>Raised when a voice has started. The sound device then plays it.</summary>
    internal static Event<Voice> Began = new();

    internal static Voice Begin(AudioSource source, AudioClip clip, bool loops, float ownVolume)
    {
        if (voices.Count >= MaxVoices)
            StopLeastImportant();
        var voice = new Voice(source, clip, loops) { OwnVolume = ownVolume, Volume = source.Volume * ownVolume, Pitch = source.Pitch };
        voices.Add(voice);
        if (played.Count == MaxPlayed)
            played.RemoveRange(0, MaxPlayed / 2);
        played.Add((clip.Name, voice.Volume, voice.Pitch));
        Began.Raise(voice);
        return voice;
    }

    internal static void Run()
    {
        int kept = 0;
        for (int i = 0; i < voices.Count; i++)
        {
            var voice = voices[i];
            if (voice.Source.IsDestroyed)
                voice.IsStopped = true;
            if (voice.IsStopped)
                continue;
            voice.Volume = voice.Source.Volume * voice.OwnVolume;
            voice.Pitch = voice.Source.Pitch;
            if (!voice.IsPaused)
                voice.Position += Time.RealStep * voice.Pitch;
            if (voice.Position + 0.000001 >= voice.Clip.Length)
            {
                if (!voice.Loops)
                    continue;
                voice.Position %= Math.Max(0.001, voice.Clip.Length);
            }
            voices[kept++] = voice;
        }
        voices.RemoveRange(kept, voices.Count - kept);
    }

    internal static void Reset()
    {
        foreach (var voice in voices)
            voice.IsStopped = true;
        voices.Clear();
        played.Clear();
    }

    private static void StopLeastImportant()
    {
        int leastImportant = 0;
        for (int i = 1; i < voices.Count; i++)
            if (voices[i].Source.Priority > voices[leastImportant].Source.Priority)
                leastImportant = i;
        voices[leastImportant].IsStopped = true;
        voices.RemoveAt(leastImportant);
    }
}
