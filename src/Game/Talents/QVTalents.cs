namespace Game;

/// <summary>The talents that are active on an actor.</summary>
[NotBuilt]
public partial class QVTalents : Component
{
}
