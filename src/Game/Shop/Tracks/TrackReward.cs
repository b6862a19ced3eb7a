namespace Game;

/// <summary>One reward on a reward track.</summary>
public class TrackReward : Component
{
    private const float IconScale = 1.05f, IconHeight = 0.5f, QuantitySize = 42;

    public ItemContainer itemContainer = null!;
    public Image bg = null!;

    /// <summary>Shown while the column has to be bought.</summary>
    public SceneObject padlock = null!;

    [NotAuthored] public int index = -1;
    [NotAuthored] public GenericRewardTrack? bindedRewardTrack;
    [NotAuthored] public bool isDayClaimed;
    [NotAuthored] public bool somethingClaimable;
    private string? product;

    /// <summary>Sets up a reward on a track of levels.</summary>
    public void SetUp(GenericRewardTrackColumn column, GenericTrackReward reward, int index, int lastClaimedIndex, int playerLevel, GenericRewardTrack track)
    {
        this.index = index;
        Fill(column, reward, track);
        UpdateState(lastClaimedIndex, playerLevel);
    }

    public void UpdateState(int lastClaimedIndex, int playerLevel)
    {
        if (index >= 0)
            Show(index <= lastClaimedIndex, index < playerLevel, () => bindedRewardTrack!.OnClaimClick());
    }

    /// <summary>Sets up a reward on a track of days.</summary>
    public void SetUp(
        GenericRewardTrackColumn column, GenericTrackReward reward, GenericRewardTrack track, TrackRewardStepStateSignIn state, int stepIndex, int columnIndex,
        List<DateTime> claimedDaysFree, List<DateTime> claimedDaysPremium, DateTime date)
    {
        Fill(column, reward, track);
        isDayClaimed = (columnIndex == 0 ? claimedDaysFree : claimedDaysPremium).Contains(date);
        Show(
            isDayClaimed, state is TrackRewardStepStateSignIn.SignedIn or TrackRewardStepStateSignIn.Today,
            () => bindedRewardTrack!.OnClaimClickIndex(stepIndex, columnIndex, date));
    }

    private void Fill(GenericRewardTrackColumn column, GenericTrackReward reward, GenericRewardTrack track)
    {
        bindedRewardTrack = track;
        product = column.product;
        if (column.color is { } color)
            bg.Color = color;
        if (reward.rewardType == TrackRewardType.Currency)
            itemContainer.SetData(reward.currencyType, reward.amount);
        else
            itemContainer.SetData(reward.itemRank);
    }

    private void Show(bool isClaimed, bool isReached, Action claim)
    {
        itemContainer.CompactModeQuantity(IconScale, IconHeight, QuantitySize);
        itemContainer.RemoveClaimable();
        itemContainer.SetUnlocked();
        itemContainer.claimedGroup?.Active = false;
        bool isLocked = !isClaimed && !PassPerks.Owns(product);
        somethingClaimable = !isClaimed && isReached && !isLocked;
        padlock.Active = isLocked;
        if (isClaimed)
            itemContainer.SetClaimed();
        else if (isLocked)
            Lock(itemContainer, product!);
        else if (isReached)
        {
            itemContainer.SetClaimable();
            OnClick(itemContainer, claim);
        }
        itemContainer.SetBottomCenterQuantityText(scaleMultiplier: 1, fontSize: 40, addAnchorPosY: 15, hideQuantityIfOne: true);
        itemContainer.RemoveSubscriptions();
    }

    /// <summary>Locks a reward whose column has to be bought. It stays visible, and a click leads to the offer.</summary>
    internal static void Lock(ItemContainer slot, string product)
    {
        const float overlayAlpha = 0.45f;
        slot.SetLocked();
        slot.overlayBlack?.Alpha = overlayAlpha;
        OnClick(slot, () => PassPerks.Offer(product));
    }

    internal static void OnClick(ItemContainer slot, Action action)
    {
        slot.RemoveOnClick();
        slot.GetButton().Click.Add(() =>
        {
            ST.AudioManager.PlaySound("ButtonPositive");
            action();
        });
    }

    /// <summary>Not used by the game.</summary>
    public ItemContainer GetItemContainer() => itemContainer;
}
