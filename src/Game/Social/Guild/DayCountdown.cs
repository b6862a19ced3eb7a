namespace Game;

/// <summary>Shows on its label how much time is left until the next day (server time).</summary>
public sealed class DayCountdown : Component
{
    private int lastShown = -1;

    protected override void Activated() => Frame();

    protected override void Frame()
    {
        var now = ZavikTimeManager.ServerTime;
        int remaining = (int)(now.Date.AddDays(1) - now).TotalSeconds;
        if (remaining == lastShown)
            return;
        lastShown = remaining;
        Get<Label>()!.Text = ST.Text("refresh_in", ST.FormatSeconds(remaining));
    }
}
