namespace Game;

/// <summary>Base of every fighter: team, stats, auras, damage, death.</summary>
[NotBuilt]
public abstract partial class QVActor : Component
{
}
