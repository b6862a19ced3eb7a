namespace Game;

public partial class GrowthFundPanel
{
    public static class GrowthFundSettings
    {
        public const int PlayerLevelsPerStep = 10;
        private const int Steps = 25, GemsPerStep = 100, MaxGems = 2000, PremiumFactor = 4;

        /// <summary>Rewards by step. Each step has a free and a premium reward.</summary>
        public static readonly List<List<GenericTrackReward>> GrowthRewards = [.. Enumerable.Range(1, Steps).Select(static List<GenericTrackReward> (step) =>
        {
            int gems = Math.Min(GemsPerStep * step, MaxGems);
            return [new(CurrencyType.Gem, gems), new(CurrencyType.Gem, gems * PremiumFactor)];
        })];

        public static GenericTrackReward GetReward(int columnIndex, int levelIndex) => GrowthRewards[levelIndex][columnIndex];
    }
}
