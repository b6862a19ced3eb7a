using Newtonsoft.Json;

namespace Game;

/// <summary>The player's progress in the gathering professions, as stored in the save. All times are server time.</summary>
public class PlayerProfessionData
{
    public OrderedDictionary<ProfessionType, PlayerProfessionTypeData> professionTypeData = [];

    /// <summary>Start of the current regeneration interval of labor points, or null before the first one.</summary>
    public DateTime? lastLaborRegenerationTime;

    public uint laborPoints = 1000;

    /// <summary>Number of labor refills bought on the day of <see cref="lastLaborPointsRefillTime"/>.</summary>
    public uint laborsRefilled;

    public bool skillNotificationEnabled = true;
    public bool laborNotificationEnabled = true;
    public bool anySkillLearnt;
    public DateTime? lastResourceNodesRefreshTime;
    public DateTime? lastLaborPointsRefillTime;

    /// <summary>End of the trade skill pass, which doubles the regeneration of labor points. Null if the player has never had one.</summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)]
    public DateTime? tradeSkillPassValidUntil;
}

public class PlayerProfessionTypeData
{
    public ProfessionRank Rank;

    /// <summary>Experience gained since the hero reached the current rank.</summary>
    public SecureInt Experience;

    public bool IsEnabled = true;
}
