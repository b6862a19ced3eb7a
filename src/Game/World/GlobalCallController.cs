namespace Game;

/// <summary>Handlers of pick-ups that unlock ways to travel.</summary>
[NotBuilt]
public partial class GlobalCallController : Component
{
}
