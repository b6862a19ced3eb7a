namespace Game;

/// <summary>Boss tower levels.</summary>
[NotBuilt]
public partial class BossTowerController : Component
{
    /// <summary>What makes a level of the tower special.</summary>
    public enum AnomalyType
    {
        OrbRush = 0,
        BeamPillar = 1,
    }

    /// <summary>The level being played, from 1; 0 before the first.</summary>
    [NotBuilt]
    public int GetActiveTowerLevel()
    {
        NotBuilt.Report();
        return 0;
    }

    /// <summary>The rules of the tower's levels.</summary>
    public static partial class BossTowerFeatureSettings
    {
        /// <param name="level">From 0.</param>
        [NotBuilt]
        public static EnemyType GetBossType(int level, bool clanRaid)
        {
            NotBuilt.Report();
            return EnemyType.BossElderDragon;
        }
    }

    /// <summary>The one revive of this level is used.</summary>
    [NotAuthored] public bool revivedOnce;

    /// <summary>The level being played; kept after its end.</summary>
    [NotAuthored] public BossTowerLevelSetup? currentLevelSetup;

    /// <param name="exitedCallback">Hears whether the tower was left.</param>
    [NotBuilt]
    public void OnLevelFail(Action<bool>? exitedCallback) => NotBuilt.Report();

    /// <summary>A level was won, or swept.</summary>
    public event Action? OnBossTowerComplete;

    /// <summary>Counts a level that was swept.</summary>
    public void ExternalTowerCompleteInvoke()
    {
        RootManager.saveManager.playerProgressData.ProgressStatistics(Statistics.TowerCompleted, 1);
        OnBossTowerComplete?.Invoke();
    }

    [NotBuilt]
    public void PlayLevelMusic() => NotBuilt.Report();

    /// <summary>What one level is made of.</summary>
    public partial class BossTowerLevelSetup
    {
        /// <summary>From 0.</summary>
        public int level;
    }

    /// <summary>A fight of the tower is on.</summary>
    [NotAuthored] public bool isFightStarted;
}
