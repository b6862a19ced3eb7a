namespace Game.Tests;

/// <summary>Which track is heard when another wish, a pause or the options come while it is still being loaded.</summary>
public class MusicTests
{
    private readonly GameplayManager hub;

    public MusicTests()
    {
        SaveManager.options = new();
        hub = Playing.Start();
        var menu = SceneObject.Create("Menu").Add<AudioSource>();
        (menu.Sound, menu.Loop) = ("PauseTheme", true);
        Music.pauseMusic = menu;
        // Its own theme comes first.
        Playing.Run(0.2);
        Music.StopMusic();
    }

    private static AudioManager Music => ST.AudioManager;

    private static string Heard()
    {
        Playing.Run(0.2);
        return string.Join(" + ", Audio.Voices.Where(static voice => voice is { Loops: true, IsPaused: false, IsStopped: false }).Select(static voice => voice.Clip.Name));
    }

    [Fact]
    public void The_newest_wish_counts()
    {
        Music.PlayMusic("World1");
        Music.PlayMusic("BossTheme");
        Assert.Equal("BossTheme", Heard());
        Music.PlayMusic("World2");
        Music.StopMusic();
        Assert.Equal("", Heard());
    }

    [Fact]
    public void Under_a_menu_it_waits()
    {
        Music.PlayMusic("World1");
        hub.Pause(this, true);
        Assert.Equal("PauseTheme", Heard());
        hub.Pause(this, false);
        Assert.Equal("World1", Heard());
    }

    [Fact]
    public void The_slider_holds_also_while_a_track_is_rising()
    {
        Music.PlayMusic("World1");
        Playing.Run(0.5);
        SaveManager.options.musicVolume = 0.1f;
        SaveManager.options.RaiseMusicVolumeChanged();
        Playing.Run(3);
        Assert.Equal(0.1f, Audio.Voices.Single(static voice => voice.Loops).Volume, 3);
    }

    /// <summary>The options begin with it when music is switched on again.</summary>
    [Fact]
    public void Silent_music_changes_with_the_place()
    {
        SaveManager.options.musicOn = false;
        Music.PlayMusic("World2");
        Assert.Equal(("", "World2"), (Heard(), Music.lastMusicPlaying));
        SaveManager.options.musicOn = true;
    }
}
