using System.Numerics;

namespace Game;

/// <summary>Shows rewards along a bar that fills with the player's progress, such as claimed days or draws.</summary>
public class RewardSliderBar : Component
{
    private const float ScrollMargin = 0.05f;

    /// <summary>Contains the bar as its first child, followed by the rewards.</summary>
    public RectTransform rewardsContainer = null!;
    public RewardSliderBarItem itemPrefab = null!;
    public Label currentProgressText = null!;
    public Image progressFill = null!;
    public RectTransform progressBar = null!;
    public ScrollView scrollView = null!;

    // Only used for events, which refresh the reward slots instead of creating them again: whether the slots exist, and the slots.
    [NotAuthored] public bool isSetup;
    [NotAuthored] public readonly List<RewardSliderBarItem> rewardSliderBarItems = [];

    /// <param name="rewards">Rewards by the progress they require.</param>
    /// <param name="claimAction">Called when the player clicks a reward that can be claimed.</param>
    public void SetUp(OrderedDictionary<int, GenericTrackReward> rewards, int currentProgress, List<int> claimedIndexes, Action? claimAction)
    {
        for (int i = 1; i < rewardsContainer.Children.Count; i++)
            rewardsContainer.Children[i].Object.Destroy();
        foreach (var (key, reward) in rewards)
        {
            var item = itemPrefab.Instantiate(rewardsContainer);
            item.itemContainer.SetData(reward);
            item.text.Text = $"{key}";
            ShowState(item, key, currentProgress, claimedIndexes.Contains(key), claimAction);
        }
        ShowProgress([.. rewards.Keys], currentProgress);
    }

    public void SetUp(SeasonalEventType eventType)
    {
        var events = ST.GameplayManager.seasonalEventsController;
        if (!events.TryGetValidEventData(eventType, out var definition, out var record))
            return;
        if (!isSetup)
        {
            rewardSliderBarItems.Clear();
            rewardsContainer.DestroyAllChildrenImmediate(0);
            foreach (var (key, reward) in definition.attemptThresholdRewards)
            {
                var item = itemPrefab.Instantiate(rewardsContainer);
                item.SetKeyIndex(key);
                item.itemContainer.SetData(reward, setOpenOverlay: true, hideQuantityText: false);
                item.itemContainer.HideType();
                item.text.Text = $"{key}";
                rewardSliderBarItems.Add(item);
            }
        }
        foreach (var item in rewardSliderBarItems)
        {
            int key = item.GetRewardKeyIndex();
            if (isSetup)
                item.itemContainer.RemoveOnClick();
            ShowState(
                item, key, record.attemptCountTotal, record.claimedAttemptThresholdRewards.ContainsKey(key),
                () => events.ClaimThresholdRewards(eventType, this));
        }
        ShowProgress([.. definition.attemptThresholdRewards.Keys], record.attemptCountTotal);
        var progressBadge = currentProgressText.Transform.Parent!;
        Tweens.Stop(progressBadge);
        progressBadge.TweenScale(1, 0.5).From(new Vector3(1.25f)).Ease(Ease.OutBack);
        isSetup = true;
    }

    private static void ShowState(RewardSliderBarItem item, int key, int progress, bool isClaimed, Action? claim)
    {
        if (isClaimed)
            item.itemContainer.SetClaimed();
        else if (progress >= key)
        {
            item.itemContainer.SetClaimable();
            item.itemContainer.GetButton().Click.Add(() =>
            {
                ST.AudioManager.PlaySound("ButtonPositive");
                claim?.Invoke();
            });
        }
    }

    private void ShowProgress(List<int> keys, int progress)
    {
        if (keys.Count == 0)
            return;
        currentProgressText.Text = $"{progress}";
        keys.Sort();
        float progressShare = (float)progress / keys[^1];
        // The positions of the rewards are only known after the layout.
        this.CallAfter(() =>
        {
            scrollView.HorizontalPosition = progressShare >= 0.5f ? progressShare + ScrollMargin : progressShare - ScrollMargin;
            progressFill.Rect.Width = FilledShare(keys, progress) * progressBar.Width;
        }, 0.1f);
    }

    /// <summary>Returns how far (0 to 1) to fill the bar. The rewards are evenly spaced along it, even if the steps between them differ.</summary>
    public static float FilledShare(List<int> keys, int progress)
    {
        if (progress <= keys[0])
            return 0;
        if (progress >= keys[^1])
            return 1;
        int i = keys.FindLastIndex(key => key <= progress);
        return (i + (float)(progress - keys[i]) / (keys[i + 1] - keys[i])) / (keys.Count - 1);
    }
}

/// <summary>A reward on the bar.</summary>
public class RewardSliderBarItem : Component
{
    public ItemContainer itemContainer = null!;
    public Label text = null!;

    [NotAuthored] public int rewardKeyIndex = -1;

    public void SetKeyIndex(int rewardKey)
    {
        if (rewardKey < 0)
            throw new ArgumentOutOfRangeException(nameof(rewardKey), "Reward key index must be non-negative.");
        rewardKeyIndex = rewardKey;
    }

    public int GetRewardKeyIndex() => rewardKeyIndex >= 0 ? rewardKeyIndex : throw new InvalidOperationException("Reward key index is not set.");
}
