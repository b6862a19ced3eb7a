namespace Game;

/// <summary>
/// Shows the steps of a reward track, which are levels or days, with a reward in each column. When the player claims a reward, the page that contains the
/// track has to grant and save it.
/// </summary>
public class GenericRewardTrack : Component
{
    private const float LevelOffset = 0.05f, DayOffset = 0.075f;

    public Label headerTitle = null!;
    public GenericRewardTrackColumnHeader columnHeaderPrefab = null!;
    public RectTransform headerContainer = null!;

    /// <summary>Column headers above the second column of steps, for wide game windows.</summary>
    public RectTransform headerBeside = null!;
    public TrackRewardStep stepPrefab = null!;

    /// <summary>Contains the steps. Its first child (a placeholder or the skip button) is kept when the steps are removed.</summary>
    public RectTransform stepContainer = null!;
    public ScrollView scrollView = null!;

    /// <summary>Buys the next step. Null on tracks that don't sell steps.</summary>
    public GenericButton? skipStepButton;

    [NotAuthored] public readonly List<TrackRewardStep> trackRewardSteps = [];

    /// <summary>Raised when the player claims a reward on a track of levels. The subscriber must grant all available rewards, not only this one.</summary>
    public Event OnRewardClaimClicked = new();

    /// <summary>Raised when the player claims a reward on a track of days. Arguments: index of the step, index of the column, date.</summary>
    public Event<int, int, DateTime> OnRewardClaimClickedIndex = new();

    /// <param name="playerLevel">Number of completed steps.</param>
    /// <param name="textLevelMultiplier">Number of levels in each step, for the labels.</param>
    public void SetUp(GenericRewardTrackDefinition rewardTrackDefinition, RewardTrack rewardTracks, int playerLevel, int textLevelMultiplier)
    {
        if (!CreateHeaders(rewardTrackDefinition, rewardTracks.rewards))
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

    public void SetUp(GenericRewardTrackDefinition rewardTrackDefinition, RewardTrackSignIn rewardTracks, DateTime periodStartDate)
    {
        if (!CreateHeaders(rewardTrackDefinition, rewardTracks.rewards))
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

    /// <summary>Clears the track and creates its headers. Returns false if there are no rewards, or if their number doesn't match the columns.</summary>
    private bool CreateHeaders(GenericRewardTrackDefinition definition, List<List<GenericTrackReward>> rewards)
    {
        ResetAll();
        if (rewards.Count == 0 || !Fits(definition, rewards[0]))
            return false;
        headerTitle.Text = definition.trackTitle;
        foreach (var header in new[] { headerContainer, headerBeside })
            foreach (var column in definition.columns)
                columnHeaderPrefab.Instantiate(header).SetUp(column);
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
        // Make the button the first child again, because all others are destroyed.
        if (skipStepButton is not null)
            skipStepButton.Transform.SiblingIndex = 0;
        stepContainer.DestroyAllChildrenImmediate(0);
        headerContainer.DestroyAllChildrenImmediate();
        headerBeside.DestroyAllChildrenImmediate();
    }

    /// <summary>Scrolls to the player's current step.</summary>
    public void SnapTo(int playerLevel, float halfCompletionOffset)
    {
        int count = trackRewardSteps.Count;
        if (count == 0)
            return;
        // Update the layout now. Otherwise the positions of new steps wouldn't be known yet.
        scrollView.Content.LayoutNow();
        float position = 1 - (playerLevel - 1f) / count;
        scrollView.VerticalPosition = playerLevel < 1 ? 1 : playerLevel >= count ? 0 : playerLevel < count / 2 ? position : position - halfCompletionOffset;
        // With two steps per row, the step that was just reached could be cut off at this position.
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

    public void OnClaimClick() => OnRewardClaimClicked.Raise();

    public void OnClaimClickIndex(int index, int columnIndex, DateTime rewardDate) => OnRewardClaimClickedIndex.Raise(index, columnIndex, rewardDate);
}

/// <summary>Header of a column. Has a button to buy the column if the player doesn't own it.</summary>
public class GenericRewardTrackColumnHeader : Component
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
