namespace Game;

/// <summary>Runs of the proving grounds.</summary>
[NotBuilt]
public partial class ProvingGroundsController : Component
{
    [NotAuthored] public int currentWave;

    /// <summary>A run is on and has not ended.</summary>
    [NotBuilt]
    public bool canExit => false;

    /// <summary>Ends the run.</summary>
    [NotBuilt]
    public void OnPlayerExitClick() => NotBuilt.Report();

    /// <summary>A run has ended, however it ended.</summary>
    public event Action? OnProvingGroundsComplete;

    /// <summary>Counts a run that was swept.</summary>
    public void ExternalProvingGroundsInvoke()
    {
        RootManager.saveManager.playerProgressData.ProgressStatistics(Statistics.ProvingGroundsCompleted, 1);
        OnProvingGroundsComplete?.Invoke();
    }

    /// <summary>The rules of the runs.</summary>
    public static partial class ProvingGroundsFeatureSettings
    {
        /// <summary>Entries or free packs are left.</summary>
        [NotBuilt]
        public static bool ShouldShowRedBadge()
        {
            NotBuilt.Report();
            return false;
        }
    }
}
