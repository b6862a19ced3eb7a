namespace Game;

/// <summary>On a label: the time until the server's next day.</summary>
public sealed partial class DayCountdown : Component
{
    private int shown = -1;

    protected override void Activated() => Frame();

    protected override void Frame()
    {
        var now = ZavikTimeManager.ServerTime;
        int left = (int)(now.Date.AddDays(1) - now).TotalSeconds;
        if (left == shown)
            return;
        shown = left;
        Get<Label>()!.Text = ST.Text("refresh_in", ST.FormatSeconds(left));
    }
}
