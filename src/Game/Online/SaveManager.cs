namespace Game;

/// <summary>The save records and when they are written.</summary>
public partial class SaveManager : Component
{
    protected override void Created() => RootManager.saveManager = this;

    [NotAuthored] public PlayerProgressData playerProgressData = new();
}
