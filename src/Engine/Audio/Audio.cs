namespace Engine;

/// <summary>One clip that sounds: what the sound device has to play.</summary>
public sealed class Voice
{
    internal Voice(AudioSource source, AudioClip clip, bool loops) => (Source, Clip, Loops) = (source, clip, loops);

    public AudioSource Source { get; }

    public AudioClip Clip { get; }

    public bool Loops { get; internal set; }

    /// <summary>Final loudness; 1 = as recorded.</summary>
    public float Volume { get; internal set; }

    public float Pitch { get; internal set; } = 1;

    public bool IsPaused { get; internal set; }

    /// <summary>Stopped before its end.</summary>
    public bool IsStopped { get; internal set; }

    /// <summary>Seconds into the clip.</summary>
    public double Position { get; internal set; }

    internal float OwnVolume = 1;

    /// <summary>Where the mixer stands, in samples.</summary>
    internal double Cursor;
    internal float MixedVolume;
    internal Recording Recording = new([]);

    /// <summary>For music that is played from the disk.</summary>
    internal MusicReader? Reader;

    internal int Length => Recording.Count / (Clip.IsStereo ? 2 : 1);
}

/// <summary>All that sounds. Time passes for it as for the player: also while the game stands still.</summary>
public static class Audio
{
    /// <summary>More at once only makes noise: then the least important one gives way.</summary>
    private const int MostVoices = 48;
    private const int MostRecorded = 1000;
    private static readonly List<Voice> voices = [];
    private static readonly List<(string Clip, float Volume, float Pitch)> played = [];

    public static IReadOnlyList<Voice> Voices => voices;

    /// <summary>What was started, oldest first; for tests.</summary>
    public static IReadOnlyList<(string Clip, float Volume, float Pitch)> Played => played;

    /// <summary>Somebody listens: clips are synthesised while they load.</summary>
    public static bool HasDevice { get; set; }

    /// <summary>A voice that has just begun; the device takes it over.</summary>
    internal static event Action<Voice>? Began;

    internal static Voice Begin(AudioSource source, AudioClip clip, bool loops, float ownVolume)
    {
        if (voices.Count >= MostVoices)
            DropOne();
        var voice = new Voice(source, clip, loops) { OwnVolume = ownVolume, Volume = source.Volume * ownVolume, Pitch = source.Pitch };
        voices.Add(voice);
        if (played.Count == MostRecorded)
            played.RemoveRange(0, MostRecorded / 2);
        played.Add((clip.Name, voice.Volume, voice.Pitch));
        Began?.Invoke(voice);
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

    private static void DropOne()
    {
        int worst = 0;
        for (int i = 1; i < voices.Count; i++)
            if (voices[i].Source.Priority > voices[worst].Source.Priority)
                worst = i;
        voices[worst].IsStopped = true;
        voices.RemoveAt(worst);
    }
}
