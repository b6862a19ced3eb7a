namespace Game;

/// <summary>Creates enemies, keeps the list of the living and tells of deaths.</summary>
public partial class EnemyManager : Component
{
    /// <summary>All that were made and are neither dead nor removed.</summary>
    public readonly List<Enemy> activeEnemies = [];

    protected override void Created() => RootManager.enemyManager = this;
}
