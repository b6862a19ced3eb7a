namespace Game;

/// <summary>Hears the events of the hero's clips.</summary>
[NotBuilt]
public partial class AnimationEventController : Component
{
    [NotAuthored] public QVHumanoidActor? _humanoid;
}
