namespace Game;

public partial class EternalRiftController
{
    // What the game flow calls on the way into the rift and out of it.

    [NotAuthored] public bool eternalRiftActive;

    [NotBuilt]
    public Task LoadEternalRiftPrefabs()
    {
        NotBuilt.Report();
        return Task.CompletedTask;
    }

    [NotBuilt]
    public void UnloadEternalRiftPrefabs() => NotBuilt.Report();

    /// <summary>The enemies that a level's environment can bring.</summary>
    [NotBuilt]
    public List<EnemyType> GetAllEnemiesForLevel(int level)
    {
        NotBuilt.Report();
        return [];
    }

    [NotBuilt]
    public void SetHeroicMode(bool heroic) => NotBuilt.Report();

    [NotBuilt]
    public void SetUpForLevel(int level) => NotBuilt.Report();

    [NotBuilt]
    public void SetupForPreviousSession(ActiveRiftData session) => NotBuilt.Report();

    [NotBuilt]
    public void StartEternalRift(bool continueSession, bool speedMode) => NotBuilt.Report();

    [NotBuilt]
    public void EndEternalRift() => NotBuilt.Report();

    public partial class EnvironmentSetting
    {
        /// <summary>Keys of the arenas; each floor takes one.</summary>
        public List<string> scenes = [];
    }
}
