namespace Game;

/// <summary>The result of a run in the Proving Grounds.</summary>
[NotBuilt]
public partial class ProvingGroundsEndUi : Component
{
    [NotBuilt]
    public void Open(int highestWaveBefore, int highestWaveAfter, int checkpointBefore, int checkPointAfter, int collectedRewards, Action? callback) => NotBuilt.Report();
}
