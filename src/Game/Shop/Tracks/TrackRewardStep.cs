using System.Numerics;

namespace Game;

/// <summary>A step of a reward track: its level or day, and a reward for each column.</summary>
public class TrackRewardStep : Component
{
    private static readonly Color missedColor = new(1, 0.5f, 0.5f), signedInColor = new(0.5f, 1, 0.5f);
    private static readonly Vector2 calendarOffset = new(-3, -5);

    public TrackReward rewardPrefab = null!;
    public RectTransform rewardsContainer = null!;

    /// <summary>Line that connects the step with the previous one.</summary>
    public SceneObject stepBar = null!;
    public Image stepBarFill = null!;
    public Color stepBarFillColor = new(1, 0.8f, 0.36f);

    public SceneObject cover = null!;

    /// <summary>Marks the current step.</summary>
    public RectTransform currentVfx = null!;
    public Label levelText = null!;
    public Image levelTextBg = null!;

    // Only used if the steps of the track are days instead of levels.
    public SceneObject? signInGroup;
    public Label? signInState;
    public List<Image> signInStateBars = [];

    // The background, and its images for a step that hasn't been reached, one that has, and one with a reward to claim.
    public Image ground = null!;
    public Sprite closedGround = null!;
    public Sprite reachedGround = null!;
    public Sprite waitingGround = null!;

    /// <summary>Lit once the step has been reached.</summary>
    public Image? lantern;
    public SceneObject? lanternLight;

    [NotAuthored] public Vector2 initialAnchorPos;
    [NotAuthored] public int index = -1;
    [NotAuthored] public DateTime date;
    [NotAuthored] public GenericRewardTrackDefinition? definition;
    [NotAuthored] public readonly List<TrackReward> trackRewards = [];

    protected override void Created() => initialAnchorPos = levelTextBg.Rect.AnchoredPosition;

    public void SetUp(
        GenericRewardTrackDefinition definition, int index, TrackRewardStepState state, List<GenericTrackReward> rewards, List<int> lastClaimedIndexes,
        int playerLevel, GenericRewardTrack track, int textLevelMultiplier)
    {
        this.index = index;
        if (!Prepare(definition, rewards))
            return;
        levelText.Text = $"{textLevelMultiplier * (index + 1)}";
        for (int i = 0; i < rewards.Count; i++)
            Add().SetUp(definition.columns[i], rewards[i], index, lastClaimedIndexes[i], playerLevel, track);
        Show(state);
    }

    public void UpdateState(TrackRewardStepState state, List<int> lastClaimedIndexes, int playerLevel)
    {
        if (index < 0)
            return;
        for (int i = 0; i < trackRewards.Count; i++)
            trackRewards[i].UpdateState(lastClaimedIndexes[i], playerLevel);
        Show(state);
    }

    private void Show(TrackRewardStepState state)
    {
        currentVfx.Object.Active = state == TrackRewardStepState.Next;
        cover.Active = state == TrackRewardStepState.Locked;
        stepBar.Active = index > 0;
        bool isReached = state == TrackRewardStepState.Completed;
        stepBarFill.Color = isReached ? stepBarFillColor : Color.Transparent;
        ShowBackground(isReached);
    }

    public void SetUp(
        GenericRewardTrackDefinition definition, DateTime date, TrackRewardStepStateSignIn state, List<GenericTrackReward> rewards, GenericRewardTrack track,
        int index, List<DateTime> claimedDaysFree, List<DateTime> claimedDaysPremium)
    {
        this.date = date;
        if (!Prepare(definition, rewards))
            return;
        levelText.Text = $"{index + 1}";
        ST.UIManager.SetSpriteAsync(levelTextBg, "Calendar");
        levelTextBg.Rect.AnchoredPosition = initialAnchorPos + calendarOffset;
        for (int i = 0; i < rewards.Count; i++)
            Add().SetUp(definition.columns[i], rewards[i], track, state, index, i, claimedDaysFree, claimedDaysPremium, date);

        bool isOver = state is TrackRewardStepStateSignIn.Missed or TrackRewardStepStateSignIn.SignedIn;
        stepBar.Active = false;
        currentVfx.Object.Active = state == TrackRewardStepStateSignIn.Today;
        levelTextBg.Object.Active = !isOver;
        signInGroup?.Active = isOver;
        if (isOver && signInState is not null)
        {
            (string key, var color) = state == TrackRewardStepStateSignIn.Missed ? ("missed", missedColor) : ("signed_in", signedInColor);
            signInState.Text = ST.Text(key);
            signInState.Color = color;
            foreach (var bar in signInStateBars)
                bar.Color = color;
        }
        bool isOpenToday = date == ZavikTimeManager.ServerTime.Date && trackRewards.Exists(static reward => !reward.isDayClaimed);
        cover.Active = isOver && !isOpenToday && !trackRewards.Exists(static reward => reward.somethingClaimable);
        ShowBackground(state is TrackRewardStepStateSignIn.SignedIn or TrackRewardStepStateSignIn.Today);
    }

    private bool Prepare(GenericRewardTrackDefinition definition, List<GenericTrackReward> rewards)
    {
        this.definition = definition;
        trackRewards.Clear();
        rewardsContainer.DestroyAllChildrenImmediate();
        return GenericRewardTrack.Fits(definition, rewards);
    }

    private TrackReward Add()
    {
        var reward = rewardPrefab.Instantiate(rewardsContainer);
        trackRewards.Add(reward);
        return reward;
    }

    private void ShowBackground(bool isReached)
    {
        ground.Sprite = trackRewards.Exists(static reward => reward.somethingClaimable) ? waitingGround : isReached ? reachedGround : closedGround;
        lantern?.Grayscale = isReached ? 0 : 1;
        lanternLight?.Active = isReached;
    }

    /// <summary>Returns the position of the mark for the current step.</summary>
    public Vector3 GetIconPosition() => currentVfx.Position;

    /// <summary>Not used by the game.</summary>
    public int GetIndex() => index;
}
