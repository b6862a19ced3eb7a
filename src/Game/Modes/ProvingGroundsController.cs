namespace Game;

/// <summary>Runs of the proving grounds.</summary>
[NotBuilt]
public partial class ProvingGroundsController : Component
{
    [NotAuthored] public int currentWave;
}
