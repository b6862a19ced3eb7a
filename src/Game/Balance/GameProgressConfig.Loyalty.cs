namespace Game;

public static partial class GameProgressConfig
{
    public static class LoyaltySettings
    {
        public static readonly int[] WeeklyVaultPointMilestones = [3500, 9250, 13500];

        // Points that each milestone requires. Its reward is at the same index in the array below.
        public static readonly int[] DailyLoyaltyPointMilestones = [500, 600, 800, 1000, 1300];
        public static readonly int[] DailyLoyaltyPointMilestonesGemRewards = [50, 100, 150, 200, 250];
        public static readonly int[] WeeklyLoyaltyPointMilestones = [3000, 3600, 4800, 6000, 7400];
        public static readonly int[] WeeklyLoyaltyPointMilestonesGemRewards = [200, 400, 600, 800, 1000];

        /// <summary>Tiers of each mission, from the easiest to the hardest.</summary>
        public static readonly Dictionary<MissionType, MissionObjective[]> DailyMissions = new()
        {
            [MissionType.LoginDaily] = [new(1, 80)],
            [MissionType.DefeatBoss] = [new(1, 50), new(2, 75), new(3, 100)],
            [MissionType.DefeatEnemies] = [new(500, 25), new(2000, 50), new(5000, 75)],
            [MissionType.CompleteRift] = [new(1, 40), new(2, 70), new(5, 100)],
            [MissionType.CompleteTheTower] = [new(1, 50), new(2, 100)],
            [MissionType.CompleteHeroicRift] = [new(1, 60), new(2, 100), new(5, 120)],
            [MissionType.CompleteLabyrinth] = [new(1, 80), new(2, 130)],
            [MissionType.SalvageItem] = [new(3, 10), new(6, 20), new(15, 30)],
            [MissionType.UpgradeItem] = [new(3, 10), new(6, 20), new(15, 30)],
            [MissionType.OpenTreasure] = [new(3, 25), new(7, 30), new(15, 50)],
            [MissionType.PerformProfession] = [new(10, 25), new(20, 30), new(30, 50)],
            [MissionType.ClanContribution] = [new(4, 25), new(6, 50), new(8, 75)],
            [MissionType.StayOnline] = [new(1200, 50), new(3600, 100), new(7200, 200)],
        };

        public static readonly Dictionary<MissionType, MissionObjective[]> WeeklyMissions = new()
        {
            [MissionType.LoginDaily] = [new(5, 500)],
            [MissionType.DefeatBoss] = [new(5, 200), new(10, 300), new(15, 500)],
            [MissionType.DefeatEnemies] = [new(5000, 150), new(20000, 225), new(35000, 325)],
            [MissionType.CompleteRift] = [new(5, 200), new(15, 300), new(30, 450)],
            [MissionType.CompleteTheTower] = [new(3, 200), new(5, 300), new(7, 500)],
            [MissionType.CompleteHeroicRift] = [new(5, 300), new(15, 400), new(30, 550)],
            [MissionType.CompleteLabyrinth] = [new(3, 200), new(5, 300), new(7, 450)],
            [MissionType.SalvageItem] = [new(25, 50), new(75, 100), new(150, 150)],
            [MissionType.UpgradeItem] = [new(25, 50), new(75, 100), new(150, 150)],
            [MissionType.OpenTreasure] = [new(15, 150), new(30, 200), new(60, 250)],
            [MissionType.PerformProfession] = [new(50, 150), new(100, 200), new(200, 250)],
            [MissionType.ClanContribution] = [new(20, 150), new(30, 225), new(40, 325)],
            [MissionType.StayOnline] = [new(6000, 200), new(18000, 500), new(36000, 1400)],
        };

        /// <param name="groupLoyaltyType">"Daily" or "Weekly". For other values, the result is null.</param>
        public static int[]? GetLoyaltyPointMilestones(string groupLoyaltyType) => groupLoyaltyType switch
        {
            "Daily" => DailyLoyaltyPointMilestones,
            "Weekly" => WeeklyLoyaltyPointMilestones,
            _ => null,
        };

        /// <param name="groupLoyaltyType">"Daily" or "Weekly". For other values, the result is null.</param>
        public static int[]? GetLoyaltyPointMilestonesGemRewards(string groupLoyaltyType) => groupLoyaltyType switch
        {
            "Daily" => DailyLoyaltyPointMilestonesGemRewards,
            "Weekly" => WeeklyLoyaltyPointMilestonesGemRewards,
            _ => null,
        };
    }
}

/// <summary>A tier of a mission: the required amount (in seconds if the mission is to stay online) and the loyalty points for reaching it.</summary>
public sealed record MissionObjective(int targetAmount, int pointsReward);
