namespace Engine;

/// <summary>
/// Plays a main clip, which can loop, pause and resume, and any number of one-shot clips on top of it. Changes to the volume and pitch also affect clips that
/// are already playing.
/// </summary>
public sealed class AudioSource : Component
{
    private float volume = 1;
    private float pitch = 1;
    private Voice? main;

    /// <summary>Key of a sound in <c>content/sounds</c>, for templates. It is the main clip unless <see cref="Clip"/> is set.</summary>
    public string Sound { get; set; } = "";

    public AudioClip? Clip { get; set; }

    public bool Loop { get; set; }

    /// <summary>Whether the main clip starts when the object is activated.</summary>
    public bool PlaysAtOnce { get; set; }

    /// <summary>0 is the most important. If too many clips play at the same time, one with the highest number is stopped.</summary>
    public int Priority { get; set; } = 128;

    /// <summary>1 is the volume of the recording.</summary>
    public float Volume
    {
        get => volume;
        set => volume = Math.Max(0, value);
    }

    public float Pitch
    {
        get => pitch;
        set => pitch = Math.Clamp(value, 0.05f, 4);
    }

    /// <summary>Whether the main clip or a one-shot clip is playing. Paused clips don't count.</summary>
    public bool IsPlaying
    {
        get
        {
            foreach (var voice in Audio.Voices)
                if (ReferenceEquals(voice.Source, this) && voice is { IsStopped: false, IsPaused: false })
                    return true;
            return false;
        }
    }

    /// <summary>Whether the main clip is paused.</summary>
    public bool IsPaused => main is { IsStopped: false, IsPaused: true };

    /// <summary>Plays the main clip from the start.</summary>
    public void Play()
    {
        if (main is not null)
            main.IsStopped = true;
        Clip ??= Sound.Length > 0 ? Sounds.Get(Sound) : null;
        main = Clip is not null && IsActiveAndEnabled ? Audio.Begin(this, Clip, Loop, 1) : null;
    }

    /// <summary>Plays a clip on top of all others. Its own volume is multiplied by that of the source.</summary>
    public void PlayOnce(AudioClip? clip, float ownVolume = 1)
    {
        if (clip is not null && IsActiveAndEnabled)
            Audio.Begin(this, clip, loops: false, ownVolume);
    }

    /// <summary>Stops the main clip and all one-shot clips.</summary>
    public void Stop()
    {
        foreach (var voice in Audio.Voices)
            if (ReferenceEquals(voice.Source, this))
                voice.IsStopped = true;
        main = null;
    }

    /// <summary>Pauses all clips that are playing. Clips that start later aren't affected.</summary>
    public void Pause() => SetPaused(true);

    public void Resume() => SetPaused(false);

    /// <summary>Pauses or resumes all audio sources of an object, except for the given one.</summary>
    public static void PauseAll(SceneObject o, bool paused, AudioSource? except = null)
    {
        foreach (var component in o.Components)
            if (component is AudioSource source && !ReferenceEquals(source, except))
                source.SetPaused(paused);
    }

    protected override void Activated()
    {
        if (PlaysAtOnce)
            Play();
    }

    protected override void Deactivated() => Stop();

    private void SetPaused(bool paused)
    {
        foreach (var voice in Audio.Voices)
            if (ReferenceEquals(voice.Source, this))
                voice.IsPaused = paused;
    }
}

public static class AudioTweens
{
    public static Tween TweenVolume(this AudioSource source, float to, double seconds) =>
        Tweens.Make(source, source, static o => ((AudioSource)o).Volume, static (o, v) => ((AudioSource)o).Volume = v.Float, to, seconds);
}
