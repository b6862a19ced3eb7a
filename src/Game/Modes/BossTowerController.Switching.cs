namespace Game;

public partial class BossTowerController
{
    // What the game flow calls on the way into the tower and out of it.

    [NotBuilt]
    public Task LoadBossTowerPrefabs()
    {
        NotBuilt.Report();
        return Task.CompletedTask;
    }

    [NotBuilt]
    public void UnloadBossTowerPrefabs() => NotBuilt.Report();

    [NotBuilt]
    public BossTowerLevelSetup SetUpForLevel(int level)
    {
        NotBuilt.Report();
        return new();
    }

    [NotBuilt]
    public void StartBossTower() => NotBuilt.Report();

    [NotBuilt]
    public void EndBossTower() => NotBuilt.Report();

    public partial class BossTowerLevelSetup
    {
        public EnemyType bossType;
    }
}
