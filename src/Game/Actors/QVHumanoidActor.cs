namespace Game;

/// <summary>A fighter with a humanoid body that wears equipment.</summary>
[NotBuilt]
public partial class QVHumanoidActor : QVActor
{
}
