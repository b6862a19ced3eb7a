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
}
