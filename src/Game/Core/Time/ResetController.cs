namespace Game;

/// <summary>Calculates the time until the next daily, weekly and monthly reset.</summary>
public class ResetController : Component
{
    protected override void Created() => ST.SaveManager.playerAccountData.shopData.signinTrackers.ShouldResetAnyTracker();

    public TimeSpan GetTimeRemaining(GameResetType type)
    {
        var now = ZavikTimeManager.ServerTime;
        var next = type switch
        {
            GameResetType.Daily => Resets.Daily(now),
            GameResetType.Weekly => Resets.Weekly(now),
            GameResetType.Monthly => Resets.Monthly(now),
            _ => throw new ArgumentOutOfRangeException(nameof(type), type, null),
        };
        return next - now;
    }
}
