namespace Game;

public static partial class GameProgressConfig
{
    public static class MountSettings
    {
        public const int maxMountLevel = 200;
        public const int mountBaseLevelUpCost = 50_000;
        public const int mountBaseLevelUpCostIncrease = 12_500;
        public const float mountStatBonusPercentPerLevel = 20;
        public const long FreeMountGemCost = 50_000;

        public static float GetMountStatBonus(float baseStat, int currentLevel) =>
            baseStat + ST.Percent(baseStat, mountStatBonusPercentPerLevel) * (currentLevel - 1);

        /// <summary>Returns the price of the next level in gold.</summary>
        public static int GetLevelUpCost(int currentLevel) =>
            mountBaseLevelUpCost + mountBaseLevelUpCostIncrease * (currentLevel - 1);

        /// <summary>Returns the next rank for a mount, or the highest rank if it already has it. Mounts skip ranks such as RadiantEpic and Divine1.</summary>
        public static ItemRank GetNextRankForCurrentRank(ItemRank currentRank) => currentRank switch
        {
            ItemRank.Basic => ItemRank.Common,
            ItemRank.Common => ItemRank.Rare,
            ItemRank.Rare => ItemRank.Epic,
            ItemRank.Epic or ItemRank.RadiantEpic => ItemRank.Ascended,
            ItemRank.Ascended or ItemRank.RadiantAscended => ItemRank.Divine,
            ItemRank.Divine or ItemRank.Divine1 or ItemRank.Divine2 => ItemRank.Celestial,
            >= ItemRank.Celestial and <= ItemRank.Eternal => ItemRank.Eternal,
            _ => throw new ArgumentOutOfRangeException(nameof(currentRank), currentRank, null),
        };

        /// <summary>Returns the number of beast souls needed to reach a rank.</summary>
        public static int GetRankUpCost(ItemRank rank) => rank switch
        {
            ItemRank.Basic => 1,
            ItemRank.Common => 5,
            ItemRank.Rare => 10,
            ItemRank.Epic => 15,
            ItemRank.Ascended => 20,
            ItemRank.Divine => 35,
            ItemRank.Celestial => 210,
            ItemRank.Eternal => 630,
            _ => throw new ArgumentOutOfRangeException(nameof(rank), rank, null),
        };
    }

    /// <summary>Returns how much a mount adds to the hero power.</summary>
    public static int CalculateMountPower(MountProgressData mountData, int basePower)
    {
        int rankPower = GetCumulativePowerValueOfRank(mountData.rank);
        int rankFactor = rankPower == 0 ? 0 : Math.Max(1, rankPower / 130);
        return (basePower + mountData.level) * (1 + rankFactor) + basePower * (int)mountData.rank.Value;
    }

    /// <summary>Returns how much a building adds to the hero power.</summary>
    public static int CalculateBuildingPower(BuildingData building) =>
        building.level < 1 ? 0 : (int)Math.Round((double)(100 * MathF.Pow(1.140265f, building.level - 1)));
}
