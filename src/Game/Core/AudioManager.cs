namespace Game;

/// <summary>Plays sounds and music by key.</summary>
public partial class AudioManager : Component
{
    protected override void Created() => RootManager.audioManager = this;

    [NotBuilt]
    public void PlaySound(string clipName, float volumeScale = 1, float doPitch = 1, bool isForced = false) => NotBuilt.Report();

    [NotBuilt]
    public void StopMusic() => NotBuilt.Report();

    /// <param name="dontPlayIfSame">Leaves a track alone that was started last.</param>
    [NotBuilt]
    public void PlayMusic(string musicName, bool changeMusic = true, bool dontPlayIfSame = false) => NotBuilt.Report();

    [NotBuilt]
    public void PauseMusic(bool pause) => NotBuilt.Report();
}
