namespace Game;

/// <summary>A line of what somebody has done.</summary>
public partial class InspectStatisticController : Component
{
    public Label statName = null!;
    public Label statValue = null!;
}
