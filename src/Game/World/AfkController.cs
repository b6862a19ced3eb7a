namespace Game;

/// <summary>Idle detector.</summary>
[NotBuilt]
public partial class AfkController : Component
{
    [NotAuthored, NotBuilt] public bool isPlayerAfk;
}
