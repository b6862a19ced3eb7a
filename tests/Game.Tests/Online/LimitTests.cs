using static Protocol.LimitedUseageContent;

namespace Game.Tests;

public class LimitTests
{
    [Fact]
    public void Uses_are_restored_when_the_period_ends()
    {
        var progress = new PlayerProgressData();
        ZavikTimeManager.ServerTime = new(2026, 1, 1, 12, 0, 0);
        progress.AddOrUpdateLimit(Labyrinth, 3, ResetType.IntervalInDailyMidnight, 0, 1);
        for (int i = 0; i < 3; i++)
            progress.UseLimit(Labyrinth);

        ZavikTimeManager.ServerTime = new(2026, 1, 1, 18, 0, 0);
        progress.ResetLimitsIfNeeded();
        Assert.Equal((0, 3), (progress.GetRemainingLimit(Labyrinth), progress.GetUsedLimit(Labyrinth)));

        // A new maximum doesn't reset the number of uses. Each bought entry reduces that number, even below 0.
        progress.AddOrUpdateLimit(Labyrinth, 4, ResetType.IntervalInDailyMidnight, 0, 1);
        progress.RemoveUsedLimit(Labyrinth, 5);
        Assert.Equal((6, 0), (progress.GetRemainingLimit(Labyrinth), progress.GetUsedLimit(Labyrinth)));

        // Three days without playing count as one reset.
        ZavikTimeManager.ServerTime = new(2026, 1, 4, 23, 59, 0);
        Assert.Equal(60, progress.GetTimeRemainingAsSeconds(Labyrinth));
        Assert.Equal(4, progress.GetRemainingLimit(Labyrinth));

        // A pass bought on the next day raises the limit, and the uses of the previous day no longer count.
        progress.SetUsedLimit(Labyrinth, 4);
        ZavikTimeManager.ServerTime = new(2026, 1, 5, 8, 0, 0);
        progress.AddOrUpdateLimit(Labyrinth, 6, ResetType.IntervalInDailyMidnight, 0, 1);
        Assert.Equal(6, progress.GetRemainingLimit(Labyrinth));
    }

    [Theory]
    [InlineData("2026-01-04T23:00:00", ResetType.IntervalInWeeklyMidnight, "2026-01-05")] // A Sunday.
    [InlineData("2026-01-05T00:00:00", ResetType.IntervalInWeeklyMidnight, "2026-01-12")]
    [InlineData("2026-01-31T12:00:00", ResetType.IntervalInMonthlyMidnight, "2026-02-01")]
    [InlineData("2026-01-31T12:00:00", ResetType.IntervalInSeconds, "2026-01-31T12:00:30")]
    public void Next_reset_depends_on_the_kind_of_period(string now, ResetType rule, string next)
    {
        var progress = new PlayerProgressData();
        ZavikTimeManager.ServerTime = DateTime.Parse(now);
        progress.AddOrUpdateLimit(BossTower, 1, rule, 30, 7);
        Assert.Equal(DateTime.Parse(next), progress.limitedUsageData[BossTower].NextResetDate);
    }

    [Fact]
    public void Limit_that_was_never_registered_is_always_zero()
    {
        var progress = new PlayerProgressData();
        progress.UseLimit(BossTower);
        progress.SetUsedLimit(BossTower, 2);
        Assert.Equal((0, 0, 0), (progress.GetRemainingLimit(BossTower), progress.GetUsedLimit(BossTower), progress.GetTimeRemainingAsSeconds(BossTower)));
        Assert.Empty(progress.limitedUsageData);
    }
}
