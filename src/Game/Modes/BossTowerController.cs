namespace Game;

/// <summary>Boss tower levels.</summary>
[NotBuilt]
public partial class BossTowerController : Component
{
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
}
