namespace Game;

/// <summary>The hero.</summary>
[NotBuilt]
public partial class PlayerController : QVHumanoidActor
{
    /// <summary>Lets the legs keep pace with the movement speed.</summary>
    [NotBuilt]
    public void UpdateAnimatorSpeed(float speed) => NotBuilt.Report();
}
