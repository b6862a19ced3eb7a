namespace Game;

/// <summary>
/// Offers a boost before a run. The first boosts of each day cost a video ad, and all others cost gems. The boost isn't charged until the run begins, because
/// the player can still turn back.
/// </summary>
[Authored]
public sealed class BoostOffer
{
    private const int MaxPerDay = 500;

    public Image icon = null!;
    public Label title = null!;
    public Label state = null!;
    public GenericButton button = null!;

    private LimitedUseageContent counter;
    private Action enable = null!;
    private List<LimitedUseageContent>? paid;
    private bool isChosen;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    /// <param name="verb">Key of the button's text.</param>
    /// <param name="free">Number of boosts per day that cost a video ad instead of gems.</param>
    /// <param name="other">The other boost on the page. Gems that the player needs for it can't be used for this one.</param>
    /// <param name="paid">Boosts that have been paid for but not used up. They are free in the next run. Null if unused boosts are lost.</param>
    public void SetUp(
        LimitedUseageContent counter, string name, string verb, string placement, int free, int price, Action enable, BoostOffer other,
        List<LimitedUseageContent>? paid = null)
    {
        this.counter = counter;
        this.enable = enable;
        this.paid = paid;
        Progress.AddOrUpdateLimit(counter, MaxPerDay, ResetType.IntervalInDailyMidnight, 0, 1);
        title.Text = name;
        state.Text = $"<color=red>{ST.Text("inactive")}</color>";
        button.ResetToDefault();
        if (paid?.Contains(counter) == true)
        {
            Choose();
            return;
        }
        if (Progress.GetUsedLimit(counter) < free)
        {
            button.SetButtonTitle(ST.Text(verb));
            button.SetRewarded(placement);
        }
        else
        {
            button.paysLater = () => other.isChosen ? other.button.upgradeCostDetails : null;
            button.SetCurrencySpender(CurrencyType.Gem, price, ST.Text(verb) + " ", sideBySide: true);
        }
        button.WhenPaid(() =>
        {
            icon.Transform.TweenScale(1, 0.25).From(0.8f).Ease(Ease.OutBack);
            Choose();
            if (other.button.currencySpender)
                other.button.UpdateCanAffordState();
        });

        void Choose()
        {
            state.Text = $"<color=green>{ST.Text("active")}</color>";
            button.SetButtonVisibility(false);
            isChosen = true;
        }
    }

    /// <summary>If the player has chosen the boost, charges and activates it.</summary>
    public void Begin()
    {
        if (!isChosen)
            return;
        if (paid?.Contains(counter) != true)
        {
            if (button.currencySpender && !button.ConsumeCosts())
                return;
            Progress.UseLimit(counter);
            paid?.Add(counter);
        }
        enable();
    }
}
