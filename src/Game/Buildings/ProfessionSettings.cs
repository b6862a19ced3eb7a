namespace Game;

/// <summary>Numbers and quests of the professions.</summary>
public static class ProfessionSettings
{
    /// <summary>Gems for the first refill of a day; each further one costs twice as much.</summary>
    public const int baseLaborRefillCost = 4000;

    public const uint DefaultLaborPoints = 1000;
    public const uint MaxLaborPoints = 2000;
    public const int LaborPointsRegenAmount = 10;
    public const float SkillGainToLaborCostRatio = 0.5f;
    public const float SkillGainToCharXpPercentRatio = 0.0001f;

    public static int MiningTeachQuestId => ProfessionController.GetTeachQuestIdFor(ProfessionType.Mining);

    public static int LoggingTeachQuestId => ProfessionController.GetTeachQuestIdFor(ProfessionType.Logging);

    public static int FishingTeachQuestId => ProfessionController.GetTeachQuestIdFor(ProfessionType.Fishing);

    /// <summary>Labor comes back after so many seconds.</summary>
    public static int GetLaborIntervalSeconds() => 300;
}
