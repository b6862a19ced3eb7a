namespace Game.Tests;

/// <summary>Tests which track plays if another one is requested, the game is paused or the options change while a track is still loading.</summary>
public class MusicTests
{
    private readonly GameplayManager hub;

    public MusicTests()
    {
        hub = TestGame.Start();
        var menu = SceneObject.Create("Menu").Add<AudioSource>();
        menu.Sound = "PauseTheme";
        menu.Loop = true;
        Music.pauseMusic = menu;
        // The game starts with its own music, which would disturb the tests.
        TestInput.Wait(0.2);
        Music.StopMusic();
    }

    private static AudioManager Music => ST.AudioManager;

    private static string PlayingTracks()
    {
        TestInput.Wait(0.2);
        return string.Join(" + ", Audio.Voices
            .Where(static voice => voice is { Loops: true, IsPaused: false, IsStopped: false }).Select(static voice => voice.Clip.Name));
    }

    [Fact]
    public void Last_requested_track_plays()
    {
        Music.PlayMusic("World1");
        Music.PlayMusic("BossTheme");
        Assert.Equal("BossTheme", PlayingTracks());
        Music.PlayMusic("World2");
        Music.StopMusic();
        Assert.Equal("", PlayingTracks());
    }

    [Fact]
    public void Music_pauses_while_the_pause_theme_plays()
    {
        Music.PlayMusic("World1");
        hub.Pause(this, true);
        Assert.Equal("PauseTheme", PlayingTracks());
        hub.Pause(this, false);
        Assert.Equal("World1", PlayingTracks());
    }

    [Fact]
    public void Volume_setting_also_applies_while_a_track_fades_in()
    {
        Music.PlayMusic("World1");
        TestInput.Wait(0.5);
        SaveManager.options.musicVolume = 0.1f;
        SaveManager.options.RaiseMusicVolumeChanged();
        TestInput.Wait(3);
        Assert.Equal(0.1f, Audio.Voices.Single(static voice => voice.Loops).Volume, 3);
    }

    [Fact]
    public void Music_starts_when_the_scene_has_loaded()
    {
        foreach (var root in Scene.Roots)
            root.SurvivesSceneLoads = true;
        hub.SetWorldLevel(1);
        ST.LoadSceneAsync("Customization", onLoaded: null).Forget();
        TestInput.WaitUntil(static () => Audio.Voices.Any(static voice => voice.Clip.Name == "World1"));
        Assert.False(ST.IsSceneTransitioning);
    }

    /// <summary>If the player turns music on again, the options start the track that was requested last.</summary>
    [Fact]
    public void Requested_track_is_remembered_while_music_is_off()
    {
        SaveManager.options.musicOn = false;
        Music.PlayMusic("World2");
        Assert.Equal(("", "World2"), (PlayingTracks(), Music.lastMusicPlaying));
        SaveManager.options.musicOn = true;
    }
}
