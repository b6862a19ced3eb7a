namespace Game;

public partial class GameplayManager
{
    /// <summary>Asks for the hero's power to be counted anew, once for all requests of a frame.</summary>
    [NotBuilt]
    public void CalculatePlayerPower() => NotBuilt.Report();
}
