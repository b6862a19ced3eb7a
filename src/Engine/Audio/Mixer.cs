namespace Engine;

/// <summary>Adds up all voices for the sound device, on the device's own thread.</summary>
public sealed class Mixer : IDisposable
{
    /// <summary>Sounds are kept low enough for their highest points; here they get their loudness.</summary>
    private const float Gain = 2.5f;

    /// <summary>Seconds in which others step back for what nobody may miss, and come again.</summary>
    private const float StepsBack = 0.04f, ComesAgain = 0.5f;
    private const float MostCleared = 6;

    private readonly Lock gate = new();
    private readonly List<Voice> began = [];
    private readonly List<Voice> sounding = [];

    /// <summary>Decibels that all others are softer now.</summary>
    private float cleared;

    public Mixer()
    {
        Audio.Began += Begin;
        Audio.HasDevice = true;
    }

    public void Dispose()
    {
        Audio.Began -= Begin;
        Audio.HasDevice = false;
    }

    /// <param name="frames">Left and right by turns.</param>
    public void Fill(Span<float> frames)
    {
        lock (gate)
        {
            sounding.AddRange(began);
            began.Clear();
        }
        frames.Clear();
        float seconds = frames.Length / 2f / AudioClip.Rate, wanted = 0;
        foreach (var voice in sounding)
            if (voice.Clip.Clears > wanted && voice is { IsStopped: false, IsPaused: false } && voice.Cursor * 2 < voice.Length)
                wanted = voice.Clip.Clears;
        cleared = wanted > cleared
            ? Math.Min(wanted, cleared + wanted * seconds / StepsBack)
            : Math.Max(wanted, cleared - MostCleared * seconds / ComesAgain);
        float others = Loudness.Factor(-cleared);
        int kept = 0;
        for (int i = 0; i < sounding.Count; i++)
            if (Add(sounding[i], frames, sounding[i].Clip.Clears > 0 ? 1 : others))
                sounding[kept++] = sounding[i];
        sounding.RemoveRange(kept, sounding.Count - kept);
        // Much at once is pressed together instead of cracking.
        foreach (ref float sample in frames)
            sample = Loudness.Round(sample * Gain);
    }

    private void Begin(Voice voice)
    {
        // Synthesising takes its time: neither the game's thread nor the device's waits for it.
        Task.Run(() =>
        {
            voice.Recording = voice.Clip.Pick();
            voice.Reader = voice.Recording.Open();
            lock (gate)
                began.Add(voice);
        }).Forget();
    }

    /// <summary>False once the voice is over.</summary>
    /// <param name="share">Of its loudness that the others leave it.</param>
    private static bool Add(Voice voice, Span<float> frames, float share)
    {
        ReadOnlySpan<short> samples = voice.Recording.Samples;
        int channels = voice.Clip.IsStereo ? 2 : 1, count = voice.Length;
        bool isEnding = voice.IsStopped || voice.IsPaused;
        float goal = isEnding ? 0 : voice.Volume * share;
        if (isEnding && voice.MixedVolume == 0)
            return !voice.IsStopped;
        if (count == 0)
            return false;
        float step = (goal - voice.MixedVolume) / (frames.Length / 2);
        // A sound begins at once, everything after that changes without a crack.
        if (voice.Cursor == 0)
            (voice.MixedVolume, step) = (goal, 0);
        double cursor = voice.Cursor, pitch = voice.Pitch;
        int first = 0;
        if (voice.Reader is { } reader)
        {
            first = (int)cursor;
            if (first >= count)
                return false;
            int wanted = (int)(frames.Length / 2 * pitch) + 3;
            samples = reader.Read(first, voice.Loops ? wanted : Math.Min(wanted, count - first));
            if (samples.IsEmpty)
                return true;
            (cursor, count) = (cursor - first, samples.Length / 2);
        }
        float volume = voice.MixedVolume;
        for (int i = 0; i < frames.Length; i += 2)
        {
            if (cursor >= count)
            {
                if (!voice.Loops)
                    return false;
                cursor -= count;
            }
            int at = (int)cursor, next = at + 1 < count ? at + 1 : voice.Loops ? 0 : at;
            float part = (float)(cursor - at);
            volume += step;
            float left = float.Lerp(samples[at * channels], samples[next * channels], part);
            float right = channels == 1 ? left : float.Lerp(samples[at * 2 + 1], samples[next * 2 + 1], part);
            frames[i] += left * volume / short.MaxValue;
            frames[i + 1] += right * volume / short.MaxValue;
            cursor += pitch;
        }
        cursor += first;
        (voice.Cursor, voice.MixedVolume) = (voice.Loops && cursor >= voice.Length ? cursor - voice.Length : cursor, goal);
        return !voice.IsStopped;
    }
}
