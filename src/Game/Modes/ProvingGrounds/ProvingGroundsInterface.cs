using System.Globalization;
using static Game.ProvingGroundsController.ProvingGroundsFeatureSettings;

namespace Game;

/// <summary>The window of the proving grounds. Shows records and entries, and lets the player select the heroic mode, enter or sweep.</summary>
public class ProvingGroundsInterface : Component
{
    private const string Gem = "<sprite name=\"soulGem\">";

    public GenericPopUpBehaviourScaleDown popUpBehaviour = null!;
    public Button leaderboardButton = null!;
    public Button sweepButton = null!;
    public Button enterButton = null!;
    public Button provingGroundsPassButton = null!;
    public Button provingGroundsShopButton = null!;
    public Button poaButton = null!;
    public Label leftTexts = null!;
    public Label rightTexts = null!;
    public Label todaysAttemptsText = null!;
    public Label passActiveText = null!;
    public Label randomAffixesText = null!;
    public Toggle heroicModeToggle = null!;

    /// <summary>Shown while the heroic mode is selected.</summary>
    public SceneObject[] heroicModeGroups = [];
    public Image provingGroundsPassImage = null!;
    public SceneObject sweepRedBadge = null!;
    public SceneObject enterRedBadge = null!;
    public SceneObject poaButtonRedBadge = null!;
    public SceneObject shopRedBadge = null!;

    private static UIManager UI => ST.UIManager;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    private static ProvingGroundsData Record => Progress.provingGroundsData;

    private static int Used => Progress.GetUsedLimit(LimitedUseageContent.ProvingGroundsDailyEntries);

    private static bool IsEntryLeft => Used < GetMaxDailyAttempts();

    protected override void Created()
    {
        provingGroundsShopButton.Click.Add(OpenShop);
        provingGroundsPassButton.Click.Add(() =>
        {
            if (!Record.provingGroundsPassActive)
                OpenShop();
        });
        leaderboardButton.Click.Add(static () => UI.OpenLeaderboard(LeaderboardDataFactory.provingGroundsData, UI.OpenProvingGroundsPanel));
        leaderboardButton.Click.Add(popUpBehaviour.Close);
        poaButton.Click.Add(static () => UI.OpenBigSkillTreePanel(UI.OpenProvingGroundsPanel));
        poaButton.Click.Add(popUpBehaviour.Close);
        enterButton.Click.Add(OnEnterButtonClicked);
        enterButton.ExplainLock(static () => ST.Text("rift_not_enough_entries"));
        sweepButton.Click.Add(OnSweepButtonClicked);
        heroicModeToggle.SetSilently(Record.IsHeroicModeActive());
        heroicModeToggle.Changed.Add(isOn =>
        {
            ST.AudioManager.PlaySound("ButtonPositive");
            Record.SetHeroicMode(isOn);
            UpdateVisuals();
        });
        Progress.AddOrUpdateLimit(LimitedUseageContent.ProvingGroundsDailyEntries, GetMaxDailyAttempts(), ResetType.IntervalInDailyMidnight, 0, 1);
        Refresh();
        this.WhenDayBegins(Refresh);

        static void OpenShop() => UI.OpenExtraShopPanel(ExtraShopType.ProvingGroundsShop);
    }

    protected override void Activated()
    {
        ZavikIAPManager.OnAnyPurchaseComplete.While(this, UpdateVisuals);
        ST.GameplayManager.extraShopController.OnAnyPackPurchased.While(this, UpdateVisuals);
    }

    /// <summary>Refreshes the window. Calls within the same frame are combined.</summary>
    public void UpdateVisuals() => this.OnceSoon(Refresh);

    private void Refresh()
    {
        CheckPassState();
        bool isHeroic = Record.IsHeroicModeActive(), hasEntry = IsEntryLeft;
        foreach (var group in heroicModeGroups)
            group.Active = isHeroic;
        leaderboardButton.Object.Active = isHeroic;
        randomAffixesText.Text = ST.Text("x_random_affixes", randomAffixCount);
        leftTexts.Text = string.Join("<br>", ST.Text("highest_wave"), ST.Text("checkpoint"), "", ST.Text("entry_reward"), ST.Text("per_wave_reward"));
        rightTexts.Text = string.Join(
            "<br>", Record.highestWave, Record.lastCheckPoint, "", Gems(CalculateTotalRewardForWave(Record.lastCheckPoint)), Gems(CalculateRewardPerWave()));
        todaysAttemptsText.Text = ST.Text("todays_attempts", $"{Used}/{GetMaxDailyAttempts()}");
        todaysAttemptsText.Color = hasEntry ? Color.White : ST.Bad;
        enterButton.Interactable = enterRedBadge.Active = hasEntry;
        sweepButton.Object.Active = sweepRedBadge.Active = hasEntry && Record.lastCheckPoint >= 1;
        poaButtonRedBadge.Active = Progress.playerSkillTreeData.AnyUpgradePossible();
        shopRedBadge.Active = IsFreePackWaiting;

        static string Gems(long amount) => $"{amount.ToString("N0", CultureInfo.CurrentCulture)} {Gem}";
    }

    public void CheckPassState()
    {
        bool isActive = Record.provingGroundsPassActive;
        provingGroundsPassImage.Grayscale = isActive ? 0 : 1;
        passActiveText.Text = $"{ST.Text(isActive ? "active" : "inactive")}  +{passSoulGemBonusPercent}% {Gem}";
        passActiveText.Color = isActive ? ST.Good : ST.Bad;
    }

    public void OnEnterButtonClicked()
    {
        var hub = ST.GameplayManager;
        if (popUpBehaviour.isDone || !hub.IsInGame() || !hub.player.Alive() || !IsEntryLeft)
            return;
        UI.TriggerCloseBottomPopUps();
        hub.StartProvingGrounds();
        popUpBehaviour.Close();
    }

    /// <summary>Gives the player the reward for all waves up to the last checkpoint, without a fight.</summary>
    public void OnSweepButtonClicked()
    {
        if (!IsEntryLeft || Record.lastCheckPoint < 1)
            return;
        var rewards = new RewardCollection().Grant(rewardCurrencyType, (int)CalculateTotalRewardForWave(Record.lastCheckPoint));
        ST.GameplayManager.provingGroundsController.ExternalProvingGroundsInvoke();
        UI.RewardsClaimed(rewards);
        Progress.UseLimit(LimitedUseageContent.ProvingGroundsDailyEntries);
        Refresh();
    }
}
