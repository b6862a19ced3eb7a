namespace Game;

/// <summary>Affix hazards.</summary>
[NotBuilt]
public partial class AffixController : Component
{
}
