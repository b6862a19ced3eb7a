using Newtonsoft.Json;

namespace Game;

public partial class GuildController
{
    /// <summary>One of the day's bounties that are the player's own.</summary>
    public class GuildPersonalBountyQuestData
    {
        public BountyQuestType BountyQuestType;
        public uint BountyQuestProgress;
        public uint BountyQuestTarget;

        /// <summary>Guild bonds.</summary>
        public uint BountyQuestReward;

        public bool IsRewardClaimed;

        /// <summary>The target is reached and told; it counts no further.</summary>
        public bool IsNotified;

        public EnemyType? SpecificEnemyType;
        public ProfessionType? SpecificProfessionType;
        public string? SpecificRegionId;

        /// <summary>Set by the row that shows it.</summary>
        [JsonIgnore] public Action? OnProgressUpdate;
    }
}
