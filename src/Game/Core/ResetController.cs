namespace Game;

/// <summary>Time left to the next daily, weekly and monthly reset.</summary>
public partial class ResetController : Component
{
    protected override void Created() => RootManager.saveManager.playerAccountData.shopData.signinTrackers.ShouldResetAnyTracker();

    public TimeSpan GetTimeRemaining(GameResetType type)
    {
        var now = ZavikTimeManager.ServerTime;
        var next = type switch
        {
            GameResetType.Daily => now.Date.AddDays(1),
            GameResetType.Weekly => now.Date.AddDays(7 - ((int)now.DayOfWeek + 6) % 7),
            GameResetType.Monthly => now.Date.AddDays(1 - now.Day).AddMonths(1),
            _ => throw new ArgumentOutOfRangeException(nameof(type), type, null),
        };
        return next - now;
    }
}
