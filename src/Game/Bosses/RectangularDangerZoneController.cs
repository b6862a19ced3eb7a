namespace Game;

/// <summary>A rectangle on the ground that grows along the line of a blow.</summary>
[NotBuilt]
public partial class RectangularDangerZoneController : Component
{
}
