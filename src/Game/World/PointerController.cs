namespace Game;

/// <summary>Arrows to objectives.</summary>
[NotBuilt]
public partial class PointerController : Component
{
}
