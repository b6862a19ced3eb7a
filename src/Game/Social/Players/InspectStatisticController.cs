namespace Game;

/// <summary>A row in another player's statistics.</summary>
public class InspectStatisticController : Component
{
    public Label statName = null!;
    public Label statValue = null!;
}
