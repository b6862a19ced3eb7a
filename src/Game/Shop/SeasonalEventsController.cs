namespace Game;

/// <summary>Seasonal events.</summary>
[NotBuilt]
public partial class SeasonalEventsController : Component
{
}
