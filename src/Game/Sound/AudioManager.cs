using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>Plays sounds and music by key. Methods return immediately, and sounds that can't be played are skipped.</summary>
public class AudioManager : Component
{
    private const string MenuTheme = "MenuTheme";
    private const string Paused = "Paused";
    private const float SoundLoudness = 0.35f;
    private const float QuietMusic = 0.65f;

    /// <summary>Music that plays while the game is paused or covered by a menu.</summary>
    public AudioSource? pauseMusic;

    /// <summary>Key of the last track that was started, or that would have started if music were on.</summary>
    [NotAuthored] public string lastMusicPlaying = MenuTheme;

    /// <summary>Key of the track that was requested last. Tracks that were requested earlier but finish loading later aren't played.</summary>
    private string? wantedMusic;

    private readonly Dictionary<string, SoundState> runtimeSfxDictionary = [];
    private readonly Dictionary<string, Loading<AudioClip>> loadedAudioHandles = [];
    private AudioData audioConfig = null!;
    private AudioSource mainMusicSource = null!;
    private AudioSource generalSource = null!;

    /// <summary>A sound effect that has been requested at least once.</summary>
    private sealed class SoundState(SoundsListItemAsync authored)
    {
        public SoundsListItemAsync Authored => authored;
        public AudioSource? MySource;
        public bool IsOnDelay;
    }

    private static Options Options => SaveManager.options;

    /// <summary>Volume of sound effects whose own factor is 1.</summary>
    public static float EffectVolume => SoundLoudness * Options.sfxVolume;

    private static bool IsGamePaused => ST.GameplayManager.OrNull()?.gamePaused == true;

    protected override void Created()
    {
        RootManager.audioManager = this;
        audioConfig = Data.Single<AudioData>();
        generalSource = Object.Add<AudioSource>();
        mainMusicSource = Object.Add<AudioSource>();
        mainMusicSource.Loop = true;
        mainMusicSource.Priority = 10;
        OnMusicVolumeChanged();
        Options.OnMusicVolumeChanged += OnMusicVolumeChanged;
        Button.Sounded += PlayButtonSound;
    }

    protected override void FirstFrame() => Run(PlayStartMusic());

    /// <summary>Plays the sound even if the game is paused, because many windows pause it.</summary>
    private void PlayButtonSound(string key) => PlaySound(key, isForced: true);

    private void OnMusicVolumeChanged()
    {
        // Stop the fade-in of a track that has just started. Otherwise it would end at the old volume.
        Tweens.Stop(mainMusicSource);
        mainMusicSource.Volume = Options.musicVolume;
        if (pauseMusic.Alive())
            pauseMusic.Volume = Options.musicVolume * QuietMusic;
    }

    private IEnumerator PlayStartMusic()
    {
        while (ST.GameplayManager.OrNull()?.seasonalEventsController.OrNull() is null)
            yield return null;
        string? seasonal = ST.GameplayManager.seasonalEventsController.GetMusicTypeForFirstActiveEvent(EventMusicType.StartMenu);
        PlayMusic(string.IsNullOrEmpty(seasonal) ? MenuTheme : seasonal);
    }

    /// <param name="doPitch">Factor for the pitch. It only affects sounds with their own audio source, and stays in effect until another factor is set.</param>
    /// <param name="isForced">Whether to play the sound even if the game is paused or covered by a menu, or the sound has just been played.</param>
    public void PlaySound(string clipName, float volumeScale = 1, float doPitch = 1, bool isForced = false) =>
        PlaySoundAsync(clipName, volumeScale, doPitch, isForced).Forget();

    /// <summary>Plays a sound at a position in the world. The farther away the hero is, the quieter the sound.</summary>
    public void PlaySoundFrom(string clipName, Vector3 position)
    {
        const float maxDistance = 34;
        if (ST.Hero is { } hero
            && 1 - Vector3.Distance(hero.Transform.Position, position) / maxDistance is > 0 and var closeness)
            PlaySound(clipName, volumeScale: closeness * closeness);
    }

    /// <summary>Plays a footstep that matches the ground at a position.</summary>
    public void PlayStep(string clipName, Vector3 position) => PlaySoundAsync(clipName, 1, 1, isForced: false, Terrain.FootingAt(position)).Forget();

    private async Task PlaySoundAsync(string clipName, float volumeScale, float doPitch, bool isForced, FootstepSurface? ground = null)
    {
        if (!Options.sfxOn || IsGamePaused && !isForced || Find(clipName) is not { } sound)
            return;
        var authored = sound.Authored;
        bool isCovered = ST.Hero?.disabledByUi == true;
        if (isCovered && !authored.canPlayWhilePlayerDisabledByUi && !isForced || !PassesDelay(sound, isForced) || authored.shootSounds.Length == 0)
            return;
        float volume = authored.boostSoundVolume * volumeScale * EffectVolume;
        if ((ground is { } footing ? authored.shootSounds.ElementAtOrDefault((int)footing) : Rng.Pick(authored.shootSounds)) is not { Length: > 0 } clipKey)
        {
            Log.Error($"Audio Reference is null for '{clipName}'.");
            return;
        }
        if (await LoadAudioClip(clipKey) is not { } clip || !this.Alive())
            return;
        if (!authored.makeOwnSource)
        {
            generalSource.PlayOnce(clip, volume);
            return;
        }
        sound.MySource ??= Object.Add<AudioSource>();
        if (doPitch != 1)
            sound.MySource.Pitch = doPitch;
        sound.MySource.PlayOnce(clip, volume);
    }

    private SoundState? Find(string clipName)
    {
        if (runtimeSfxDictionary.TryGetValue(clipName, out var sound))
            return sound;
        if (audioConfig.SoundsListAsync.TryGetValue(clipName, out var authored))
            return runtimeSfxDictionary[clipName] = new(authored);
        Log.Warning($"Sound '{clipName}' not found in AudioConfig.");
        return null;
    }

    /// <summary>Returns whether enough time has passed since the sound was last played. This thins out frequent sounds such as hits and footsteps.</summary>
    private bool PassesDelay(SoundState sound, bool isForced)
    {
        float delay = sound.Authored.delayTimer;
        if (delay <= 0)
            return true;
        if (sound.IsOnDelay && !isForced)
            return false;
        sound.IsOnDelay = true;
        this.CallAfter(() => sound.IsOnDelay = false, Rng.Between(delay * 0.85f, delay * 1.15f), isTimeScaleDependent: !isForced);
        return true;
    }

    /// <param name="changeMusic">Whether to replace the current track. Otherwise the new track only starts if no other is playing.</param>
    public void PlayMusic(string musicName, bool changeMusic = true, bool dontPlayIfSame = false) =>
        PlayMusicAsync(musicName, changeMusic, dontPlayIfSame).Forget();

    private async Task PlayMusicAsync(string musicName, bool changeMusic, bool dontPlayIfSame)
    {
        if (!Options.musicOn)
            lastMusicPlaying = musicName;
        if (!Options.musicOn || IsGamePaused || dontPlayIfSame && lastMusicPlaying == musicName)
            return;
        if (changeMusic)
            mainMusicSource.Stop();
        wantedMusic = musicName;
        if (!audioConfig.MusicListAsync.TryGetValue(musicName, out var track)
            || await LoadAudioClip(track.soundClip) is not { } clip)
            return;
        // While a scene is loading, the garbage collector often stops all threads, and the music would stutter.
        do
            await Later.Frame();
        while (ST.IsSceneTransitioning);
        if (!this.Alive() || mainMusicSource.IsPlaying || wantedMusic != musicName)
            return;
        Tweens.Stop(mainMusicSource);
        lastMusicPlaying = musicName;
        mainMusicSource.Volume = 0;
        mainMusicSource.Clip = clip;
        mainMusicSource.Play();
        // While a menu covers the game, the track waits until the menu is closed.
        if (pauseMusic.OrNull()?.IsPlaying == true)
            mainMusicSource.Pause();
        float share = ST.GameplayManager.OrNull()?.Rules.musicVolume ?? 1;
        mainMusicSource.TweenVolume(Options.musicVolume * share, share < 1 ? 3 : 2);
    }

    public void StopMusic()
    {
        wantedMusic = null;
        mainMusicSource.Stop();
        pauseMusic.OrNull()?.Stop();
    }

    /// <summary>Fades the music out for a number of seconds, so that another sound stands out.</summary>
    public void HushMusic(float seconds)
    {
        Tweens.Stop(mainMusicSource);
        mainMusicSource.TweenVolume(0, 0.4);
        this.CallAfter(() => mainMusicSource.TweenVolume(Options.musicVolume, 4), seconds);
    }

    public void PauseMusic(bool pause)
    {
        if (!Options.musicOn)
            return;
        if (pause)
            mainMusicSource.Pause();
        else
            mainMusicSource.Resume();
    }

    /// <summary>Stops sound effects and switches to the music for menus. Called when a menu covers the game.</summary>
    public void StopAllSfxAndPauseMusic()
    {
        if (mainMusicSource.IsPlaying)
            PlaySound(Paused);
        mainMusicSource.Pause();
        PlayPauseMusic();
        foreach (var sound in runtimeSfxDictionary.Values)
            if (!sound.Authored.canPlayWhilePlayerDisabledByUi)
                (sound.MySource ?? generalSource).Stop();
    }

    public void PauseAll()
    {
        AudioSource.PauseAll(Object, true, pauseMusic);
        PlaySound(Paused, isForced: true);
        PlayPauseMusic();
    }

    public void UnpauseAll()
    {
        AudioSource.PauseAll(Object, false, pauseMusic);
        pauseMusic.OrNull()?.Pause();
    }

    /// <summary>Starts or resumes the music for menus.</summary>
    internal void PlayPauseMusic()
    {
        if (!Options.musicOn || !pauseMusic.Alive())
            return;
        if (pauseMusic.IsPaused)
            pauseMusic.Resume();
        else if (!pauseMusic.IsPlaying)
            pauseMusic.Play();
    }

    /// <summary>Returns a clip, or null if it can't be loaded. Also returns null while another call is loading it, so that the sound is skipped.</summary>
    public async Task<AudioClip?> LoadAudioClip(string? audioReference)
    {
        if (string.IsNullOrEmpty(audioReference))
            return null;
        if (loadedAudioHandles.TryGetValue(audioReference, out var handle))
        {
            if (handle.Status == LoadStatus.Running)
                return null;
            if (handle is { IsValid: true, Status: LoadStatus.Succeeded })
                return handle.Result;
            handle.Release();
        }
        var loading = loadedAudioHandles[audioReference] = Sounds.Load(audioReference);
        if (await loading is { } clip)
            return clip;
        Log.Error($"The sound {audioReference} couldn't be loaded.");
        loading.Release();
        if (loadedAudioHandles.GetValueOrDefault(audioReference) == loading)
            loadedAudioHandles.Remove(audioReference);
        return null;
    }

    /// <summary>Releases all clips except music. The next scene loads what it needs.</summary>
    public void UnloadAllAudio()
    {
        var music = audioConfig.MusicListAsync.Values.Select(track => track.soundClip).ToHashSet();
        foreach (var (key, handle) in loadedAudioHandles.ToArray())
            if (!music.Contains(key))
            {
                handle.Release();
                loadedAudioHandles.Remove(key);
            }
    }
}
