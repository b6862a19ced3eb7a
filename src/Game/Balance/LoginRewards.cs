using static Protocol.CurrencyType;

namespace Game;

// Rewards for signing in. `Gems(free, premium)` is a day's reward without and with the premium column.
// Bonuses are listed by the number of claimed days that they require.

public partial class WeeklyLoginPanel
{
    public static class WeeklyLoginSettings
    {
        public static readonly List<List<GenericTrackReward>> LoginRewards =
            [Gems(100, 500), Gems(200, 750), Gems(300, 1000), Gems(400, 1250), Gems(500, 1500), Gems(600, 2000), Gems(1000, 2500)];

        public static readonly OrderedDictionary<int, GenericTrackReward> BonusRewards = new()
        {
            [1] = new(Gold, 50_000),
            [3] = new(WeaponUpgradeScroll, 300),
            [5] = new(ForgingDust, 400),
            [7] = new(LegendaryTreasureKey, 1),
        };

        /// <summary>Not used by the game.</summary>
        public static GenericTrackReward GetReward(int columnIndex, int levelIndex) => LoginRewards[levelIndex][columnIndex];
    }
}

public partial class MonthlyLoginPanel
{
    public static class MonthlyLoginSettings
    {
        public static readonly List<List<GenericTrackReward>> LoginRewards =
        [
            .. Enumerable.Repeat(Gems(100, 400), 9), Gems(500, 1500),
            .. Enumerable.Repeat(Gems(250, 750), 9), Gems(500, 2000),
            .. Enumerable.Repeat(Gems(350, 1000), 9), Gems(1000, 3000),
        ];

        public static readonly OrderedDictionary<int, GenericTrackReward> BonusRewards = new()
        {
            [1] = new(Gold, 50_000),
            [3] = new(WeaponUpgradeScroll, 300),
            [5] = new(EpicTreasureKey, 2),
            [7] = new(ForgingDust, 500),
            [10] = new(Gem, 500),
            [12] = new(Gold, 250_000),
            [15] = new(LegendaryTreasureKey, 1),
            [17] = new(ForgingDust, 1000),
            [20] = new(Gem, 1500),
            [22] = new(Gold, 500_000),
            [25] = new(LegendaryTreasureKey, 2),
            [27] = new(ForgingDust, 2000),
            [30] = new(Gem, 3000),
        };

        /// <summary>Not used by the game.</summary>
        public static GenericTrackReward GetReward(int columnIndex, int levelIndex) => LoginRewards[levelIndex][columnIndex];
    }
}
