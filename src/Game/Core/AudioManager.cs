namespace Game;

/// <summary>Plays sounds and music by key.</summary>
public partial class AudioManager : Component
{
    protected override void Created() => RootManager.audioManager = this;

    [NotBuilt]
    public void PlaySound(string clipName, float volumeScale = 1, float doPitch = 1, bool isForced = false) => NotBuilt.Report();

    [NotBuilt]
    public void StopMusic() => NotBuilt.Report();
}
