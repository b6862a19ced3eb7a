namespace Game;

/// <summary>A page of the reward tracks. All changes of a frame refresh it once.</summary>
public abstract partial class RewardTrackPage : Component
{
    public GenericRewardTrack genericRewardTrack = null!;

    /// <summary>Requests under the same tag fall together.</summary>
    protected abstract string UpdateTag { get; }

    protected override void Created()
    {
        ZavikIAPManager.OnAnyPurchaseComplete += PerksChanged;
        ZavikIAPManager.AnyHeroPassStatusUpdated += PerksChanged;
    }

    protected override void Started()
    {
        InitializeRewardTrack(false);
        UpdateCall(false);
    }

    protected override void Deactivated()
    {
        ZavikIAPManager.OnAnyPurchaseComplete -= PerksChanged;
        ZavikIAPManager.AnyHeroPassStatusUpdated -= PerksChanged;
    }

    private void PerksChanged() => UpdateCall(true);

    public void UpdateCall(bool updateRewardTrack)
    {
        this.OnceSoon(UpdateTag, () =>
        {
            ST.UIManager.UpdateActiveRewardsTrackPanelRedBadge();
            Refresh();
            if (updateRewardTrack)
                InitializeRewardTrack(true);
        });
    }

    /// <param name="isUpdate">The steps are there already.</param>
    public abstract void InitializeRewardTrack(bool isUpdate);

    /// <summary>Everything but the steps.</summary>
    protected abstract void Refresh();

    protected void Grant(List<GenericTrackReward> rewards)
    {
        ST.GameplayManager.HandleRewards(rewards);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        UpdateCall(true);
    }

    protected static string TimeLeft(TimeSpan left) => ST.FormatSeconds((int)left.TotalSeconds, includeWeek: false, includeSeconds: true);
}
