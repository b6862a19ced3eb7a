namespace Game;

/// <summary>A look at another player.</summary>
[NotBuilt]
public partial class InspectPlayer : Component
{
    [NotBuilt]
    public void ShowInspectPlayer(string playerId) => NotBuilt.Report();
}
