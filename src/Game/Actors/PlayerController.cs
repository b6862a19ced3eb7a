namespace Game;

/// <summary>The hero.</summary>
[NotBuilt]
public partial class PlayerController : QVHumanoidActor
{
}
