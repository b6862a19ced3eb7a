namespace Game;

/// <summary>Creates enemies, keeps the list of the living and tells of deaths.</summary>
public partial class EnemyManager : Component
{
    protected override void Created() => RootManager.enemyManager = this;
}
