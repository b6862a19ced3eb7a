namespace Game;

/// <summary>Cloud functions, the first load of a save and gift codes.</summary>
public partial class ZavikCloudManager : Component
{
    /// <summary>The save that the start chose, parked for the save manager.</summary>
    [NotAuthored] public SaveManager.CombinedPlayerSaveData? LoadedCombinedPlayerSaveData { get; set; }

    protected override void Created() => RootManager.cloudManager = this;
}
