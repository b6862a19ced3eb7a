namespace Game;

/// <summary>Scene side of the tutorials.</summary>
[NotBuilt]
public partial class TutorialController : Component
{
}
