using Newtonsoft.Json;

namespace Game.Tests;

public class CooldownTests
{
    private static readonly DateTime start = new(2026, 1, 1, 12, 0, 0, DateTimeKind.Utc);

    [Fact]
    public void Cooldowns_follow_server_time_and_end_only_once()
    {
        var hub = TestGame.Start();
        var cooldowns = hub.cooldownController;
        List<string> finished = [];
        cooldowns.OnCooldownFinish += finished.Add;

        ZavikTimeManager.ServerTime = start;
        cooldowns.StartCooldown("dash", 60);
        ZavikTimeManager.ServerTime = start.AddSeconds(45);
        cooldowns.StartCooldown("dash", 60);
        Assert.Equal(15, cooldowns.TimeRemaining("dash"));

        ZavikTimeManager.ServerTime = start.AddSeconds(60);
        GameLoop.Step(0.02);
        Assert.Empty(finished); // the game isn't initialized yet
        hub.gameInitialized = true;
        GameLoop.Step(0.02);
        GameLoop.Step(2);
        Assert.Equal(["dash"], finished);
        Assert.False(cooldowns.IsOnCooldown("dash"));
    }

    [Fact]
    public void Cooldowns_can_be_saved_and_loaded()
    {
        string json = JsonConvert.SerializeObject(new Cooldown("dash", start, 1.5f));
        Assert.Equal("""{"Key":"dash","StartTime":"2026-01-01T12:00:00Z","DurationSeconds":1.5}""", json);
        Assert.Equal(1.5f, JsonConvert.DeserializeObject<Cooldown>(json)!.TimeRemaining(start));
    }

    [Theory]
    [InlineData("2026-01-04T23:00:00", GameResetType.Weekly, 1)] // a Sunday
    [InlineData("2026-01-05T00:30:00", GameResetType.Weekly, 6 * 24 + 23.5)]
    [InlineData("2026-01-31T12:00:00", GameResetType.Monthly, 12)]
    [InlineData("2026-01-31T12:00:00", GameResetType.Daily, 12)]
    public void Daily_weekly_and_monthly_resets_follow_the_calendar(string now, GameResetType type, double hours)
    {
        var resets = TestGame.Start().Object.Add<ResetController>();
        ZavikTimeManager.ServerTime = DateTime.Parse(now);
        Assert.Equal(hours, resets.GetTimeRemaining(type).TotalHours);
    }
}
