namespace Game;

/// <summary>
/// A list of steps with a reward in every column. It shows what is claimed, waits or can be claimed, and tells of touches; whoever owns it
/// grants and saves. Steps are levels or days.
/// </summary>
public partial class GenericRewardTrack : Component
{
    private const float LevelOffset = 0.05f, DayOffset = 0.075f;

    public Label headerTitle = null!;
    public GenericRewardTrackColumnHeader columnHeaderPrefab = null!;
    public RectTransform headerContainer = null!;

    /// <summary>The same names once more, over the second column of steps in a wide window.</summary>
    public RectTransform headerBeside = null!;
    public TrackRewardStep stepPrefab = null!;

    /// <summary>Its first child belongs to the template and stays.</summary>
    public RectTransform stepContainer = null!;
    public ScrollView scrollView = null!;

    /// <summary>For pages that sell steps.</summary>
    public GenericButton? skipStepButton;

    [NotAuthored] public readonly List<TrackRewardStep> trackRewardSteps = [];

    /// <summary>A track of levels: everything that can be claimed is meant.</summary>
    public event Action? OnRewardClaimClicked;

    /// <summary>A track of days: step, column, day.</summary>
    public event Action<int, int, DateTime>? OnRewardClaimClickedIndex;

    // Levels.

    /// <param name="playerLevel">The number of steps that are reached.</param>
    /// <param name="textLevelMultiplier">What one step counts on its label.</param>
    public void SetUp(GenericRewardTrackDefinition rewardTrackDefinition, RewardTrack rewardTracks, int playerLevel, int textLevelMultiplier)
    {
        if (!Begin(rewardTrackDefinition, rewardTracks.rewards))
            return;
        for (int i = 0; i < rewardTracks.rewards.Count; i++)
            Add().SetUp(
                rewardTrackDefinition, i, StateOf(i, playerLevel), rewardTracks.rewards[i],
                rewardTracks.lastClaimedIndexes, playerLevel, this, textLevelMultiplier);
        SnapTo(playerLevel, LevelOffset);
    }

    public void UpdateStates(RewardTrack rewardTracks, int playerLevel)
    {
        if (trackRewardSteps.Count == 0)
            return;
        for (int i = 0; i < rewardTracks.rewards.Count; i++)
            trackRewardSteps[i].UpdateState(StateOf(i, playerLevel), rewardTracks.lastClaimedIndexes, playerLevel);
        UpdateHeaders();
        SnapTo(playerLevel, LevelOffset);
    }

    private static TrackRewardStepState StateOf(int step, int reached) =>
        step == reached ? TrackRewardStepState.Next : step < reached ? TrackRewardStepState.Completed : TrackRewardStepState.Locked;

    // Days.

    public void SetUp(GenericRewardTrackDefinition rewardTrackDefinition, RewardTrackSignIn rewardTracks, DateTime periodStartDate)
    {
        if (!Begin(rewardTrackDefinition, rewardTracks.rewards))
            return;
        foreach (var _ in rewardTracks.rewards)
            Add();
        ShowDays(rewardTrackDefinition, rewardTracks, periodStartDate);
    }

    public void UpdateStates(GenericRewardTrackDefinition rewardTrackDefinition, RewardTrackSignIn rewardTracks, DateTime periodStartDate)
    {
        if (trackRewardSteps.Count == 0)
            return;
        ShowDays(rewardTrackDefinition, rewardTracks, periodStartDate);
        UpdateHeaders();
    }

    private void ShowDays(GenericRewardTrackDefinition definition, RewardTrackSignIn track, DateTime start)
    {
        var today = ZavikTimeManager.ServerTime.Date;
        int current = 0;
        for (int i = 0; i < trackRewardSteps.Count; i++)
        {
            var day = start.AddDays(i);
            if (day == today)
                current = i;
            var state = track.claimedDaysFree.Contains(day) ? TrackRewardStepStateSignIn.SignedIn
                : day == today ? TrackRewardStepStateSignIn.Today
                : day < today ? TrackRewardStepStateSignIn.Missed
                : TrackRewardStepStateSignIn.NotCameYet;
            trackRewardSteps[i].SetUp(definition, day, state, track.rewards[i], this, i, track.claimedDaysFree, track.claimedDaysPremium);
        }
        SnapTo(current + 1, DayOffset);
    }

    // Both.

    /// <summary>False when the rewards do not fit the columns: nothing is shown then.</summary>
    private bool Begin(GenericRewardTrackDefinition definition, List<List<GenericTrackReward>> rewards)
    {
        ResetAll();
        if (rewards.Count == 0 || !Fits(definition, rewards[0]))
            return false;
        headerTitle.Text = definition.trackTitle;
        foreach (var names in new[] { headerContainer, headerBeside })
            foreach (var column in definition.columns)
                columnHeaderPrefab.Instantiate(names).SetUp(column);
        return true;
    }

    internal static bool Fits(GenericRewardTrackDefinition definition, List<GenericTrackReward> row)
    {
        if (definition.columns.Count == row.Count)
            return true;
        Log.Error($"Column count {definition.columns.Count} does not match rewards count {row.Count}");
        return false;
    }

    private TrackRewardStep Add()
    {
        var step = stepPrefab.Instantiate(stepContainer);
        trackRewardSteps.Add(step);
        return step;
    }

    private void UpdateHeaders()
    {
        foreach (var header in GetAllInChildren<GenericRewardTrackColumnHeader>())
            header.UpdateSelf();
    }

    public void ResetAll()
    {
        trackRewardSteps.Clear();
        // It may lie above the steps by now.
        if (skipStepButton is not null)
            skipStepButton.Transform.SiblingIndex = 0;
        stepContainer.DestroyAllChildrenImmediate(0);
        headerContainer.DestroyAllChildrenImmediate();
        headerBeside.DestroyAllChildrenImmediate();
    }

    /// <summary>Brings the steps into view around which the player is.</summary>
    public void SnapTo(int playerLevel, float halfCompletionOffset)
    {
        int count = trackRewardSteps.Count;
        if (count == 0)
            return;
        // New rows have their places after the next layout only.
        scrollView.Content.LayoutNow();
        float place = 1 - (playerLevel - 1f) / count;
        scrollView.VerticalPosition = playerLevel < 1 ? 1 : playerLevel >= count ? 0 : playerLevel < count / 2 ? place : place - halfCompletionOffset;
        // Where two steps share a row, that place may cut through the one that was just reached.
        if (Canvas.IsWide)
            scrollView.ShowItem((RectTransform)trackRewardSteps[Math.Clamp(playerLevel - 1, 0, count - 1)].Transform);
    }

    public TrackRewardStep? GetStepId(int id)
    {
        if (id >= 0 && id < trackRewardSteps.Count)
            return trackRewardSteps[id];
        Log.Error($"Step id {id} is out of range");
        return null;
    }

    public GenericButton? GetSkipStepButton() => skipStepButton;

    public void OnClaimClick() => OnRewardClaimClicked?.Invoke();

    public void OnClaimClickIndex(int index, int columnIndex, DateTime rewardDate) => OnRewardClaimClickedIndex?.Invoke(index, columnIndex, rewardDate);
}

/// <summary>Names a column, and sells it while it is closed.</summary>
public partial class GenericRewardTrackColumnHeader : Component
{
    public Label title = null!;
    public Image icon = null!;
    public Image bg = null!;
    public Button unlockButton = null!;

    private string? product;

    public void SetUp(GenericRewardTrackColumn column)
    {
        title.Text = column.title;
        if (column.color is { } color)
            bg.Color = color;
        if (column.textColor is { } textColor)
            title.Color = textColor;
        icon.Object.Active = column.iconKey.Length > 0;
        if (column.iconKey.Length > 0)
            ST.UIManager.SetSpriteAsync(icon, column.iconKey);
        product = column.product;
        unlockButton.Click.Add(() => PassPerks.Offer(product!));
        UpdateSelf();
    }

    public void UpdateSelf() => unlockButton.Object.Active = !PassPerks.Owns(product);
}
