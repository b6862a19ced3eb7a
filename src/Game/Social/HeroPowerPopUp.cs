namespace Game;

/// <summary>Where the hero's power comes from.</summary>
[NotBuilt]
public partial class HeroPowerPopUp : Component
{
    [NotBuilt]
    public void SetUp(int currentPower, int maxPower) => NotBuilt.Report();
}
