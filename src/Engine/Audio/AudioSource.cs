namespace Engine;

/// <summary>
/// Plays clips: one as its own, which can loop, pause and go on, and any number of one-shots over it.
/// Its volume and pitch hold for all of them, also while they sound.
/// </summary>
public sealed class AudioSource : Component
{
    private float volume = 1;
    private float pitch = 1;
    private Voice? main;

    /// <summary>A sound of <c>content/sounds</c> by its key, for templates.</summary>
    public string Sound { get; set; } = "";

    public AudioClip? Clip { get; set; }

    public bool Loop { get; set; }

    /// <summary>Starts by itself when the object becomes active.</summary>
    public bool PlaysAtOnce { get; set; }

    /// <summary>0 is the most important; when too much sounds at once the highest number gives way.</summary>
    public int Priority { get; set; } = 128;

    /// <summary>1 = as recorded.</summary>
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

    /// <summary>Its own clip or a one-shot sounds; a paused one does not count.</summary>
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

    /// <summary>Its own clip waits to go on.</summary>
    public bool IsPaused => main is { IsStopped: false, IsPaused: true };

    /// <summary>Plays its own clip from the start.</summary>
    public void Play()
    {
        if (main is not null)
            main.IsStopped = true;
        Clip ??= Sound.Length > 0 ? Sounds.Get(Sound) : null;
        main = Clip is not null && IsActiveAndEnabled ? Audio.Begin(this, Clip, Loop, 1) : null;
    }

    /// <summary>Plays a clip over everything else, with a volume of its own on top of the source's.</summary>
    public void PlayOnce(AudioClip? clip, float ownVolume = 1)
    {
        if (clip is not null && IsActiveAndEnabled)
            Audio.Begin(this, clip, loops: false, ownVolume);
    }

    /// <summary>Ends its own clip and all one-shots.</summary>
    public void Stop()
    {
        foreach (var voice in Audio.Voices)
            if (ReferenceEquals(voice.Source, this))
                voice.IsStopped = true;
        main = null;
    }

    /// <summary>Holds what sounds now. What is played afterwards sounds all the same.</summary>
    public void Pause() => SetPaused(true);

    public void Resume() => SetPaused(false);

    /// <summary>Pauses or resumes all sources of an object but one.</summary>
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
