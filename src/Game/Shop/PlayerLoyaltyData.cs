using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Game;

/// <summary>Daily and weekly missions, as stored in the save. All dates are server time.</summary>
public partial class PlayerLoyaltyData
{
    /// <summary>The current daily and weekly missions, by key.</summary>
    public OrderedDictionary<string, LoyaltyData> loyaltyTypes = [];

    /// <summary>Points gained this week. They count toward the weekly vault.</summary>
    public SecureLong loyaltyPointsGained;

    /// <summary>Number of vault rewards that can be claimed.</summary>
    public SecureInt rewardsAvailable;

    public class LoyaltyData
    {
        public List<LoyaltyMission> loyaltyMissions = [];
        public DateTime nextResetDate;

        /// <summary>Server time at which the login mission last progressed.</summary>
        public DateTime lastDailyLoginDate;

        public SecureInt loyaltyMilestoneRewardsClaimed;
        public SecureInt loyaltyPointsGained;
    }

    [JsonConverter(typeof(LoyaltyMissionJsonConverter))]
    public class LoyaltyMission : CachedRecord
    {
        private int _missionTypeId;
        private int _missionLevel;
        private SecureInt _progress;
        private SecureInt _targetProgress;
        private SecureBool _isRewardClaimed;

        /// <summary>Value of a <see cref="MissionType"/>.</summary>
        public int missionTypeId { get => _missionTypeId; set => Set(ref _missionTypeId, value); }

        /// <summary>Index in the list of objectives for the mission's type.</summary>
        public int missionLevel { get => _missionLevel; set => Set(ref _missionLevel, value); }

        public SecureInt progress { get => _progress; set => Set(ref _progress, value.Value); }

        public SecureInt targetProgress { get => _targetProgress; set => Set(ref _targetProgress, value.Value); }

        /// <summary>Whether the mission is completed and its reward can be claimed.</summary>
        public bool IsFinished => progress.Value >= targetProgress.Value && !isRewardClaimed;

        public SecureBool isRewardClaimed { get => _isRewardClaimed; set => Set(ref _isRewardClaimed, value.Value); }
    }

    public sealed class LoyaltyMissionJsonConverter : CachedRecordConverter<LoyaltyMission>
    {
        protected override void Write(JsonWriter writer, LoyaltyMission mission)
        {
            writer.WritePropertyName("missionTypeId");
            writer.WriteValue(mission.missionTypeId);
            writer.WritePropertyName("missionLevel");
            writer.WriteValue(mission.missionLevel);
            writer.WritePropertyName("progress");
            writer.WriteValue(mission.progress.Value);
            writer.WritePropertyName("targetProgress");
            writer.WriteValue(mission.targetProgress.Value);
            writer.WritePropertyName("isRewardClaimed");
            writer.WriteValue(mission.isRewardClaimed.Value);
        }

        protected override void Read(JObject source, LoyaltyMission mission, JsonSerializer serializer)
        {
            if (source["missionTypeId"] is { } type)
                mission.missionTypeId = (int)type;
            if (source["missionLevel"] is { } level)
                mission.missionLevel = (int)level;
            if (source["progress"] is { } progress)
                mission.progress = (int)progress;
            if (source["targetProgress"] is { } target)
                mission.targetProgress = (int)target;
            if (source["isRewardClaimed"] is { } claimed)
                mission.isRewardClaimed = (bool)claimed;
        }
    }
}
