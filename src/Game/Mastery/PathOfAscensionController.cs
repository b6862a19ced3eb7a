namespace Game;

/// <summary>Perks of the skill tree.</summary>
[NotBuilt]
public partial class PathOfAscensionController : Component
{
}
