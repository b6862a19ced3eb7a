using Newtonsoft.Json;

namespace Game;

public partial class GuildController
{
    /// <summary>One of the player's own daily bounties.</summary>
    public class GuildPersonalBountyQuestData
    {
        public BountyQuestType BountyQuestType;
        public uint BountyQuestProgress;
        public uint BountyQuestTarget;

        /// <summary>Reward in guild bonds, without the guild boost.</summary>
        public uint BountyQuestReward;

        public bool IsRewardClaimed;

        /// <summary>Whether the target has been reached. The player is then notified once, and progress no longer counts.</summary>
        public bool IsNotified;

        public EnemyType? SpecificEnemyType;
        public ProfessionType? SpecificProfessionType;
        public string? SpecificRegionId;

        /// <summary>Called when the progress has changed. Set by the row that shows the bounty.</summary>
        public Event OnProgressUpdate = new();
    }
}
