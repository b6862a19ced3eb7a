namespace Game;

/// <summary>The save records and when they are written.</summary>
public partial class SaveManager : Component
{
    protected override void Created() => RootManager.saveManager = this;

    /// <summary>The choices of the options window.</summary>
    public static Options options { get; set; } = new();

    [NotAuthored] public PlayerProgressData playerProgressData = GetDefaultPlayerProgress();
    [NotAuthored] public PlayerWorldData playerWorldData = GetDefaultPlayerWorldData();
    [NotAuthored] public PlayerAccountData playerAccountData = GetDefaultPlayerAccountData();

    /// <summary>Asks for an ordinary save.</summary>
    [NotBuilt]
    public void SavePlayerProgressData() => NotBuilt.Report();

    /// <summary>Asks for a save on the server and the device.</summary>
    [NotBuilt]
    public void ForcedRemoteAndLocalSave(Action<bool>? successSet = null) => NotBuilt.Report();
}
