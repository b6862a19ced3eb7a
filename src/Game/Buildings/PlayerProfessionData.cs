using Newtonsoft.Json;

namespace Game;

/// <summary>What the save keeps of the gathering professions. All times are the server's.</summary>
public class PlayerProfessionData
{
    public OrderedDictionary<ProfessionType, PlayerProfessionTypeData> professionTypeData = [];

    /// <summary>When the running interval began.</summary>
    public DateTime? lastLaborRegenerationTime;

    public uint laborPoints = 1000;

    /// <summary>Bought on the day of <see cref="lastLaborPointsRefillTime"/>.</summary>
    public uint laborsRefilled;

    public bool skillNotificationEnabled = true;
    public bool laborNotificationEnabled = true;
    public bool anySkillLearnt;
    public DateTime? lastResourceNodesRefreshTime;
    public DateTime? lastLaborPointsRefillTime;

    /// <summary>The end of a pass from a voucher.</summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)]
    public DateTime? tradeSkillPassValidUntil;
}

public class PlayerProfessionTypeData
{
    public ProfessionRank Rank;

    /// <summary>Within the rank.</summary>
    public SecureInt Experience;

    public bool IsEnabled = true;
}
