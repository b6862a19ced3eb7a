namespace Game;

/// <summary>Prestige tiers.</summary>
[NotBuilt]
public partial class PrestigeController : Component
{
}
