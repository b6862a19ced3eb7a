namespace Game;

/// <summary>The life and stagger of a boss in the header.</summary>
[NotBuilt]
public partial class BossHeaderController : Component
{
    /// <summary>Shows this boss from now on.</summary>
    [NotBuilt]
    public void UpdateBar(EnemyBoss boss) => NotBuilt.Report();
}
