namespace Game;

public static class ProfessionSettings
{
    /// <summary>Price in gems of the first labor refill of a day. Each additional refill costs twice as much as the previous one.</summary>
    public const int baseLaborRefillCost = 4000;

    public const uint DefaultLaborPoints = 1000;
    public const uint MaxLaborPoints = 2000;
    public const int LaborPointsRegenAmount = 10;
    public const float SkillGainToLaborCostRatio = 0.5f;
    public const float SkillGainToCharXpPercentRatio = 0.0001f;

    public static int MiningTeachQuestId => ProfessionController.GetTeachQuestIdFor(ProfessionType.Mining);

    public static int LoggingTeachQuestId => ProfessionController.GetTeachQuestIdFor(ProfessionType.Logging);

    public static int FishingTeachQuestId => ProfessionController.GetTeachQuestIdFor(ProfessionType.Fishing);

    /// <summary>Returns the interval at which labor points regenerate, in seconds.</summary>
    public static int GetLaborIntervalSeconds() => 300;
}
