namespace Game;

/// <summary>Plays sounds and music by key.</summary>
public partial class AudioManager : Component
{
    protected override void Created() => RootManager.audioManager = this;
}
