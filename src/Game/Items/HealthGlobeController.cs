namespace Game;

/// <summary>Heals the hero who touches it.</summary>
[NotBuilt]
public partial class HealthGlobeController : Component
{
    [NotAuthored] public bool canBePicked;
}
