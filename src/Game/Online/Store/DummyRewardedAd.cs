namespace Game;

/// <summary>Replaces a rewarded video. The player gets the reward when the watch time is over, or immediately with a click.</summary>
public sealed class DummyRewardedAd : TestQuestion
{
    public Label remaining = null!;
    public Image filling = null!;
    public Button watched = null!;
    public Button cancel = null!;

    public Task<bool> Play(TimeSpan watchTime)
    {
        watched.Click.Add(() => End(true));
        cancel.Click.Add(() => End(false));
        Calls.During(
            this, watchTime.TotalSeconds,
            step =>
            {
                filling.FillAmount = step.Progress;
                remaining.Text = Math.Ceiling(watchTime.TotalSeconds * (1 - step.Progress)).ToString("0");
            },
            () => End(true), realTime: true);
        return Answer;
    }
}
