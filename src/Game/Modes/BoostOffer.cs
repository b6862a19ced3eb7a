namespace Game;

/// <summary>
/// A boost for the run that is about to begin: some a day for a video, then for gems; once in a run. It is paid when the run begins: until then the
/// player may turn back.
/// </summary>
[Authored]
public sealed class BoostOffer
{
    private const int MostPerDay = 500;

    public Image icon = null!;
    public Label title = null!;
    public Label state = null!;
    public GenericButton button = null!;

    private LimitedUseageContent counter;
    private Action enable = null!;
    private List<LimitedUseageContent>? paid;
    private bool isChosen;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    /// <param name="verb">The button's text, by its key.</param>
    /// <param name="free">So many a day.</param>
    /// <param name="other">Stands beside it: gems that it has been promised can't be spent twice.</param>
    /// <param name="paid">Keeps what is paid until it has served; the next run has what is left there.</param>
    public void SetUp(
        LimitedUseageContent counter, string name, string verb, string placement, int free, int price, Action enable, BoostOffer other,
        List<LimitedUseageContent>? paid = null)
    {
        (this.counter, this.enable, this.paid) = (counter, enable, paid);
        Progress.AddOrUpdateLimit(counter, MostPerDay, ResetType.IntervalInDailyMidnight, 0, 1);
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
        button.SetButtonOnClick(success =>
        {
            if (!success)
                return;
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

    /// <summary>The run begins: what was chosen is paid, and works.</summary>
    public void Begin()
    {
        bool isWanted = isChosen;
        // These gems are no longer promised, since they are spent now: counted twice they would make the other boost look too dear.
        isChosen = false;
        if (!isWanted)
            return;
        if (paid?.Contains(counter) != true)
        {
            if (button.currencySpender && !button.ValidateCosts())
                return;
            button.ConsumeCosts();
            Progress.UseLimit(counter);
            paid?.Add(counter);
        }
        enable();
    }
}
