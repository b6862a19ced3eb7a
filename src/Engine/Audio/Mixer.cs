namespace Engine;

/// <summary>Mixes all voices for the sound device, on the device's own thread.</summary>
public sealed class Mixer : IDisposable
{
    /// <summary>Factor for the sum of all clips. Each clip is stored at a lower volume, so that its peaks aren't cut off.</summary>
    private const float Gain = 2.5f;

    /// <summary>How long it takes to lower other sounds for an important one, and to raise them again afterward, in seconds.</summary>
    private const float LowerSeconds = 0.04f, RaiseSeconds = 0.5f;
    private const float MaxCleared = 6;

    private readonly Lock gate = new();
    private readonly List<Voice> began = [];
    private readonly List<Voice> sounding = [];

    /// <summary>How many decibels other sounds are currently lowered.</summary>
    private float loweredDecibels;

    public Mixer()
    {
        Audio.Began += Begin;
        Audio.HasDevice = true;
        // If the sound device wasn't there from the start, the music is already playing.
        foreach (var voice in Audio.Voices)
            Begin(voice);
    }

    public void Dispose()
    {
        Audio.Began -= Begin;
        Audio.HasDevice = false;
    }

    /// <param name="frames">Receives the samples, alternating between left and right.</param>
    public void Fill(Span<float> frames)
    {
        lock (gate)
        {
            sounding.AddRange(began);
            began.Clear();
        }
        frames.Clear();
        float seconds = frames.Length / 2f / AudioClip.Rate, maxClears = 0;
        foreach (var voice in sounding)
            if (voice.Clip.Clears > maxClears && voice is { IsStopped: false, IsPaused: false } && voice.Cursor * 2 < voice.Length)
                maxClears = voice.Clip.Clears;
        loweredDecibels = maxClears > loweredDecibels
            ? Math.Min(maxClears, loweredDecibels + maxClears * seconds / LowerSeconds)
            : Math.Max(maxClears, loweredDecibels - MaxCleared * seconds / RaiseSeconds);
        float others = Loudness.Factor(-loweredDecibels);
        int kept = 0;
        for (int i = 0; i < sounding.Count; i++)
            if (Add(sounding[i], frames, sounding[i].Clip.Clears > 0 ? 1 : others))
                sounding[kept++] = sounding[i];
        sounding.RemoveRange(kept, sounding.Count - kept);
        // Limit the sum of many sounds smoothly. Cutting it off would crackle.
        foreach (ref float sample in frames)
            sample = Loudness.Round(sample * Gain);
    }

    private void Begin(Voice voice)
    {
        // Synthesizing takes time, so neither the game's thread nor the device's may wait for it.
        Task.Run(() =>
        {
            voice.Recording = voice.Clip.Pick();
            voice.Reader = voice.Recording.Open();
            lock (gate)
                began.Add(voice);
        }).Forget();
    }

    /// <summary>Adds a voice to the samples. Returns false once the voice has ended.</summary>
    /// <param name="share">Factor for the voice's volume. Below 1 while a more important sound starts.</param>
    private static bool Add(Voice voice, Span<float> frames, float share)
    {
        ReadOnlySpan<short> samples = voice.Recording.Samples;
        int channels = voice.Clip.IsStereo ? 2 : 1, count = voice.Length;
        bool isEnding = voice.IsStopped || voice.IsPaused;
        float target = isEnding ? 0 : voice.Volume * share;
        if (isEnding && voice.MixedVolume == 0)
            return !voice.IsStopped;
        if (count == 0)
            return false;
        float step = (target - voice.MixedVolume) / (frames.Length / 2);
        // A sound starts at its full volume. Later changes are gradual, because a jump would crackle.
        if (voice.Cursor == 0)
        {
            voice.MixedVolume = target;
            step = 0;
        }
        double cursor = voice.Cursor, pitch = voice.Pitch;
        int first = 0;
        if (voice.Reader is { } reader)
        {
            first = (int)cursor;
            if (first >= count)
                return false;
            int neededFrames = (int)(frames.Length / 2 * pitch) + 3;
            samples = reader.Read(first, voice.Loops ? neededFrames : Math.Min(neededFrames, count - first));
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
            float sampleShare = (float)(cursor - at);
            volume += step;
            float left = float.Lerp(samples[at * channels], samples[next * channels], sampleShare);
            float right = channels == 1 ? left : float.Lerp(samples[at * 2 + 1], samples[next * 2 + 1], sampleShare);
            frames[i] += left * volume / short.MaxValue;
            frames[i + 1] += right * volume / short.MaxValue;
            cursor += pitch;
        }
        cursor += first;
        voice.Cursor = voice.Loops && cursor >= voice.Length ? cursor - voice.Length : cursor;
        voice.MixedVolume = target;
        return !voice.IsStopped;
    }
}
