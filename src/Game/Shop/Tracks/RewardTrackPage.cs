namespace Game;

/// <summary>Base class for the pages of the reward tracks.</summary>
public abstract class RewardTrackPage : Component
{
    public GenericRewardTrack genericRewardTrack = null!;

    protected override void Created()
    {
        ZavikIAPManager.OnAnyPurchaseComplete += PerksChanged;
        ZavikIAPManager.AnyHeroPassStatusUpdated += PerksChanged;
    }

    protected override void FirstFrame()
    {
        InitializeRewardTrack(isUpdate: false);
        UpdateCall(updateRewardTrack: false);
    }

    private void PerksChanged() => UpdateCall(updateRewardTrack: true);

    /// <summary>Refreshes the page. Of several calls within the same frame, only the last one counts.</summary>
    public void UpdateCall(bool updateRewardTrack)
    {
        this.OnceSoon(() =>
        {
            ST.UIManager.UpdateActiveRewardsTrackPanelRedBadge();
            Refresh();
            if (updateRewardTrack)
                InitializeRewardTrack(isUpdate: true);
        });
    }

    /// <param name="isUpdate">Whether the steps already exist and only need to be refreshed.</param>
    public abstract void InitializeRewardTrack(bool isUpdate);

    /// <summary>Refreshes everything except the steps.</summary>
    protected abstract void Refresh();

    protected void Grant(List<GenericTrackReward> rewards)
    {
        ST.GameplayManager.HandleRewards(rewards);
        UpdateCall(updateRewardTrack: true);
    }

    protected static string TimeLeft(TimeSpan timeLeft) => ST.FormatSeconds((int)timeLeft.TotalSeconds, includeWeek: false, includeSeconds: true);
}
