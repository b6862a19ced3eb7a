namespace Game;

/// <summary>The result of a level of the Boss Tower.</summary>
[NotBuilt]
public partial class BossTowerEndUI : Component
{
    public enum TheTowerEndUIState
    {
        Win = 0,
        Defeat = 1,
    }

    /// <summary>Scores and ranks around a run; those after it are found by the screen.</summary>
    public class BossTowerResults
    {
        public int? current_allSpecScore;
        public int? current_allSpecRank;
        public int? current_masterySpecScore;
        public int? current_masterySpecRank;
        public int? new_allSpecScore;
        public int? new_allSpecRank;
        public int? new_masterySpecScore;
        public int? new_masterySpecRank;
        public int lastLevelScore;

        /// <summary>From 0.</summary>
        public int towerLevel;

        public LeaderboardSpec cachedLeaderboardSpec;

        /// <summary>After a defeat: whether the tower was left.</summary>
        public Action<bool>? exitedCallback;
    }

    [NotBuilt]
    public void Open(TheTowerEndUIState state, BossTowerResults results, Action? callback) => NotBuilt.Report();
}
