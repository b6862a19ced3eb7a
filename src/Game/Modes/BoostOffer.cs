namespace Game;

/// <summary>A boost for the run that is about to begin: some a day for a video, then for gems; once in a run.</summary>
[Authored]
public sealed class BoostOffer
{
    private const int MostPerDay = 500;

    public Image icon = null!;
    public Label title = null!;
    public Label state = null!;
    public GenericButton button = null!;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    /// <param name="verb">The button's text, by its key.</param>
    /// <param name="free">So many a day.</param>
    public void SetUp(LimitedUseageContent counter, string name, string verb, string placement, int free, int price, Action enable)
    {
        Progress.AddOrUpdateLimit(counter, MostPerDay, ResetType.IntervalInDailyMidnight, 0, 1);
        Progress.ResetLimitsIfNeeded();
        title.Text = name;
        state.Text = $"<color=red>{ST.Text("inactive")}</color>";
        button.ResetToDefault();
        if (Progress.GetUsedLimit(counter) < free)
        {
            button.SetButtonTitle(ST.Text(verb));
            button.SetRewarded(placement);
        }
        else
            button.SetCurrencySpender(CurrencyType.Gem, price, ST.Text(verb) + " ", sideBySide: true);
        button.SetButtonOnClick(success =>
        {
            if (!success)
                return;
            state.Text = $"<color=green>{ST.Text("active")}</color>";
            icon.Transform.TweenScale(1, 0.25).From(0.8f).Ease(Ease.OutBack);
            button.SetButtonVisibility(false);
            Progress.UseLimit(counter);
            ST.SaveManager.ForcedRemoteAndLocalSave();
            enable();
        });
    }
}
