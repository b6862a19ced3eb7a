namespace Game;

// Sliders and switches for sound, graphics quality, effects and vibration.
public partial class OptionsController
{
    private static readonly string[] qualityKeys = ["low", "medium", "high", "highest"];

    public Slider musicVolumeSlider = null!;
    public Slider sfxVolumeSlider = null!;

    /// <summary>A change takes effect when the window closes.</summary>
    public Slider particleDensitySlider = null!;
    public Slider qualitySlider = null!;
    public Slider musicToggle = null!;
    public Slider sfxToggle = null!;
    public Slider hapticToggle = null!;

    /// <summary>Shown only if the device can vibrate.</summary>
    public SceneObject hapticRow = null!;
    public CanvasGroup musicVolumeGroup = null!;
    public CanvasGroup sfxVolumeGroup = null!;
    public Image musicIcon = null!;
    public Image sfxIcon = null!;
    public Image hapticIcon = null!;
    public Label qualityText = null!;

    /// <summary>Whether music must start when the window closes. It can't start earlier, because the game is paused.</summary>
    private bool musicWaits;
    private bool particleDensityMoved;
    private int particleDensityWillSetTo;

    private void SetUpSliders()
    {
        particleDensitySlider.Value = ST.CurrentParticleDensity;
        musicVolumeSlider.Value = Options.musicVolume;
        sfxVolumeSlider.Value = Options.sfxVolume;
        particleDensitySlider.Changed.Add(ChangeParticleDensity);
        musicVolumeSlider.Changed.Add(ChangeMusicVolume);
        sfxVolumeSlider.Changed.Add(ChangeSfxVolume);
        musicToggle.Changed.Add(SwitchMusic);
        sfxToggle.Changed.Add(SwitchSfx);
        hapticToggle.Changed.Add(SwitchHaptic);
        hapticRow.Active = Device.CanPulse;
        qualitySlider.Changed.Add(ChangeQuality);
        // From here on, assigning a value that differs from the template's also calls the slider's handler, which applies the option.
        ShowQuality();
        qualitySlider.Value = Options.quality;
        musicToggle.Value = Options.musicOn ? 1 : 0;
        sfxToggle.Value = Options.sfxOn ? 1 : 0;
        hapticToggle.Value = Options.hapticOn ? 1 : 0;
        qualitySlider.Changed.Add(_ => qualityChanged = true);
    }

    public void OnMusicToggleClick() => ToggleByClick(musicToggle);

    public void OnSfxToggleClick() => ToggleByClick(sfxToggle);

    public void OnHapticToggleClick()
    {
        ToggleByClick(hapticToggle);
        if (Options.hapticOn)
            Hub.hapticController.Haptic();
    }

    private static void ToggleByClick(Slider toggle)
    {
        Play("ButtonPositive");
        Flip(toggle);
        ST.SaveManager.SaveOptions();
    }

    private void SwitchMusic(float value)
    {
        Options.musicOn = IsOn(value);
        musicWaits = Options.musicOn;
        if (Options.musicOn)
            ST.AudioManager.PlayPauseMusic();
        else
            ST.AudioManager.StopMusic();
        ShowSwitch(Options.musicOn, musicIcon, musicVolumeGroup);
    }

    private void SwitchSfx(float value)
    {
        Options.sfxOn = IsOn(value);
        ShowSwitch(Options.sfxOn, sfxIcon, sfxVolumeGroup);
    }

    private void SwitchHaptic(float value)
    {
        Options.hapticOn = IsOn(value);
        ShowSwitch(Options.hapticOn, hapticIcon, volume: null);
    }

    private void PlayWaitingMusic()
    {
        if (musicWaits)
            ST.AudioManager.PlayMusic(ST.AudioManager.lastMusicPlaying);
        musicWaits = false;
    }

    private static void ShowSwitch(bool isOn, Image icon, CanvasGroup? volume)
    {
        icon.TweenColor(isOn ? iconOn : iconOff, 0.25);
        volume?.TweenAlpha(isOn ? 1 : 0.5f, 0.2);
        volume?.Interactable = isOn;
    }

    private static void ChangeMusicVolume(float value)
    {
        Options.musicVolume = value;
        Options.RaiseMusicVolumeChanged();
        ST.SaveManager.SaveOptions();
    }

    private static void ChangeSfxVolume(float value)
    {
        Options.sfxVolume = value;
        ST.SaveManager.SaveOptions();
    }

    private void ChangeParticleDensity(float value)
    {
        particleDensityWillSetTo = (int)MathF.Round(value);
        particleDensityMoved = true;
        ST.SaveManager.SaveOptions();
    }

    private void ApplyParticleDensity()
    {
        if (particleDensityMoved)
            ST.ChangeParticleDensity(particleDensityWillSetTo);
        particleDensityMoved = false;
    }

    private void ChangeQuality(float value)
    {
        Play("Button2");
        Options.quality = (int)value;
        ShowQuality();
        ST.SaveManager.SaveOptions();
    }

    private void ShowQuality() => qualityText.Text = ST.Text(qualityKeys.ElementAtOrDefault(Options.quality) ?? "medium");
}
