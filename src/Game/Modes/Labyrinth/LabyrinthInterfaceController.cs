using System.Collections;
using static Game.GameProgressConfig;

namespace Game;

/// <summary>Lets the player choose a level of the labyrinth, and shows its requirements and rewards.</summary>
public class LabyrinthInterfaceController : PlainWindow
{
    private const int MaxPurchases = 50, BigSweepRolls = 30, SmallSweepRolls = 70;

    // `velocityThreshold` is in units per second. The others are rates at which values approach their targets, as fractions of the remaining difference per
    // second.
    public float snapSpeed = 2.75f, velocityThreshold = 250, colorLerpSpeed = 5, scaleLerpSpeed = 20;

    public CanvasGroup canvasGroup = null!;
    public ScrollView scrollRect = null!;
    public RectTransform labyrinthLevelContainer = null!;
    public Image levelImagePrefab = null!;
    public Image bgImage = null!;
    public Image glowImage = null!;
    public UiSparks particles = null!;
    public Label titleText = null!;
    public Button leftArrow = null!;
    public Button rightArrow = null!;
    public CanvasGroup affixGroup = null!;
    public AffixContainerController[] affixContainers = [];
    public Label leftSideText = null!;
    public Label rightSideText = null!;
    public RectTransform potentialRewardsContainerBoss = null!;
    public RectTransform potentialRewardsContainerGround = null!;

    /// <summary>Says that there are more rewards than the list shows.</summary>
    public Label moreTextPrefab = null!;

    /// <summary>Says how to unlock the level.</summary>
    public Label completePreviousLevel = null!;
    public SceneObject enterRedBadge = null!;
    public SceneObject sweepRedBadge = null!;
    public Button enterButton = null!;
    public Button sweepButton = null!;
    public Button addMoreEntriesButton = null!;

    private readonly List<Image> levelImages = [];
    private List<LabyrinthData.LabyrinthLevelPresentation> levelPresentationsList = [];
    private Color originalTextColor;
    private int lastSelectedIndex = -1;
    private bool arrowClickDelay;

    /// <summary>The selected level, starting from 1. It is 0 until the levels are shown.</summary>
    [NotAuthored] public int selectedLevel;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    private static int Used => Progress.GetUsedLimit(LimitedUseageContent.Labyrinth);

    private static GameplayManager Hub => ST.GameplayManager;

    private int Last => levelPresentationsList.Count - 1;

    private LabyrinthLevelDefinition Definition => LabyrinthSettings.GetLabyrinthLevelDefinition((LabyrinthEnvironment)(selectedLevel - 1));

    private static int TimesCompleted(int level) => Progress.labyrinthData.completedLevels.GetValueOrDefault(level);

    private static bool IsMastered(int level) => TimesCompleted(level) >= LabyrinthSettings.nextLevelUnlockConditionAsCompletePreviousLevelTimes;

    protected override CanvasGroup Content => canvasGroup;

    protected override double Settle => 0.5;

    protected override (float Seconds, float Size) Exit => (0.2f, 0.95f);

    protected override string? CloseSound => null;

    protected override string TouchSound => "ButtonNegative";

    protected override void Closing() => ST.SaveManager.SavePlayerProgressData();

    protected override void Created()
    {
        sweepButton.Object.Active = enterRedBadge.Active = sweepRedBadge.Active = false;
        sweepButton.Click.Add(SweepButtonOnClick);
        enterButton.Click.Add(EnterButtonOnClick);
        enterButton.ExplainLock(() => Hub.playerLevelController.playerLevel < Definition.requiredLevel
            ? ST.Text("unlock_at_level_x", Definition.requiredLevel)
            : ST.Text("rift_not_enough_entries"));
        leftArrow.Click.Add(() => GoBy(-1));
        rightArrow.Click.Add(() => GoBy(1));
        addMoreEntriesButton.Click.Add(OnAddMoreEntriesButtonClicked);
        originalTextColor = titleText.Color;
    }

    protected override void FirstFrame()
    {
        Progress.AddOrUpdateLimit(LimitedUseageContent.Labyrinth, LabyrinthSettings.dailyFreeLabyrinth, ResetType.IntervalInDailyMidnight, 0, 1);
        Progress.AddOrUpdateLimit(LimitedUseageContent.LabyrinthDailyEntryPurchase, MaxPurchases, ResetType.IntervalInDailyMidnight, 0, 1);
        // A new day brings new entries and different affixes.
        this.WhenDayBegins(() => OnSelectedLevelChanged(lastSelectedIndex));
        levelPresentationsList = [.. LabyrinthController.GetLabyrinthData().levelPresentations.Values];
        foreach (var presentation in levelPresentationsList)
        {
            var image = levelImagePrefab.Instantiate(labyrinthLevelContainer);
            image.Sprite = presentation.levelImage;
            levelImages.Add(image);
        }
        scrollRect.Viewport.LayoutNow();
        scrollRect.HorizontalPosition = PositionOf((Progress.labyrinthData.lastPlayedLevel ?? GetHighestPlayableLevel()) - 1);
        ST.UIManager.TriggerCloseBottomPopUps();
        base.FirstFrame();
    }

    protected override IEnumerator Appear()
    {
        Transform.TweenScale(1, 0.25).From(0.9f);
        canvasGroup.TweenAlpha(1, 0.4).From(0);
        foreach (var button in (ReadOnlySpan<Button>)[enterButton, closeButton!])
            button.Transform.TweenScale(1, 0.4).From(0).Delay(0.15).Ease(Ease.OutBack);
        foreach (var text in (ReadOnlySpan<Label>)[leftSideText, rightSideText])
            text.Transform.TweenScale(1, 0.4).From(0).Delay(0.25).Ease(Ease.OutBack);
        return base.Appear();
    }

    /// <summary>Returns the highest level that the player has unlocked.</summary>
    public int GetHighestPlayableLevel()
    {
        int level = 1;
        while (level < levelPresentationsList.Count && IsMastered(level))
            level++;
        return level;
    }

    private float PositionOf(int index) => Math.Clamp(index, 0, Last) / (float)Last;

    protected override void Frame()
    {
        if (levelImages.Count == 0)
            return;
        if (canvasGroup.Interactable)
            RefreshInfo();
        float scroll = scrollRect.HorizontalPosition;
        int closest = Math.Clamp((int)MathF.Ceiling(scroll * Last - 0.5f), 0, Last);
        Blend(scroll, closest);
        for (int i = 0; i < levelImages.Count; i++)
        {
            float size = 1 - 0.25f * MathF.Min(MathF.Abs(scroll - PositionOf(i)) * 7, 1);
            var image = levelImages[i].Transform;
            image.LocalScale = new(Maths.Lerp(image.LocalScale.X, size, Maths.Clamp01(Time.Step * scaleLerpSpeed)));
        }
        if (!Pointer.IsHeld && !arrowClickDelay && scrollRect.Velocity.Length() < velocityThreshold)
            scrollRect.HorizontalPosition = Maths.Lerp(scroll, PositionOf(closest), Maths.Clamp01(Time.Step * snapSpeed));
        if (closest != lastSelectedIndex)
            OnSelectedLevelChanged(lastSelectedIndex = closest);
    }

    /// <summary>Blends the colors of neighboring levels while the player scrolls. The title changes halfway.</summary>
    private void Blend(float scroll, int closest)
    {
        const float glowAlpha = 0.4f;
        int neighbor = Math.Clamp(scroll >= PositionOf(closest) ? closest + 1 : closest - 1, 0, Last);
        float progress = neighbor == closest ? 0 : Maths.Clamp01((scroll - PositionOf(closest)) / (PositionOf(neighbor) - PositionOf(closest)));
        float blendShare = Maths.Clamp01(Time.Step * colorLerpSpeed);
        var (current, next) = (levelPresentationsList[closest], levelPresentationsList[neighbor]);
        bgImage.Color = Color.Lerp(bgImage.Color, Color.Lerp(current.bgColor, next.bgColor, progress), blendShare);
        var glow = Color.Lerp(current.complimentaryColor, next.complimentaryColor, progress);
        glowImage.Color = Color.Lerp(glowImage.Color, glow, blendShare).WithAlpha(glowAlpha);
        particles.Color = Color.Lerp(particles.Color, glow, blendShare);
        int index = progress < 0.5f ? closest : neighbor;
        titleText.Text = ST.Text("level_x", $"{index + 1} - {ST.ContentManager.GetLabyrinthMapName((LabyrinthEnvironment)index)}");
        titleText.Color = originalTextColor.WithAlpha(originalTextColor.A * MathF.Abs(1 - 2 * progress));
        float arrows = progress < 0.5f ? 1 - MathF.Min(5 * progress, 1) : MathF.Min(5 * (progress - 0.5f), 1);
        leftArrow.Get<CanvasGroup>()!.Alpha = rightArrow.Get<CanvasGroup>()!.Alpha = arrows;
    }

    private void GoBy(int step)
    {
        const float seconds = 0.5f;
        int index = lastSelectedIndex + step;
        if (arrowClickDelay || index < 0 || index > Last)
            return;
        arrowClickDelay = true;
        this.CallAfter(() => arrowClickDelay = false, seconds);
        Tweens.To(scrollRect, () => scrollRect.HorizontalPosition, value => scrollRect.HorizontalPosition = value, PositionOf(index), seconds);
    }

    public void OnSelectedLevelChanged(int index)
    {
        selectedLevel = index + 1;
        leftArrow.Object.Active = index > 0;
        rightArrow.Object.Active = index < Last;
        var definition = Definition;
        potentialRewardsContainerBoss.DestroyAllChildren();
        ItemContainer.AddTo(potentialRewardsContainerBoss, CurrencyType.TomeOfKnowledge, 1);
        ItemContainer.AddTo(potentialRewardsContainerBoss, CurrencyType.PetCharm, 1);
        ItemContainer.AddTo(potentialRewardsContainerBoss, definition.specificCatalyst, definition.specificCatalystAmount);
        potentialRewardsContainerGround.DestroyAllChildren();
        foreach (bool isBig in (ReadOnlySpan<bool>)[true, false])
            foreach (var reward in LabyrinthSettings.GetPotentialRewardsForLevel(selectedLevel, isBig).OrderBy(static reward => reward.chance))
                ItemContainer.AddTo(potentialRewardsContainerGround, reward.currencyType, reward.AmountAt(selectedLevel));
        moreTextPrefab.Instantiate(potentialRewardsContainerGround);
        RefreshInfo();
        ShowAffixes();

        bool hasEntry = Used < LabyrinthSettings.dailyFreeLabyrinth, isOpen = index == 0 || IsMastered(index);
        enterButton.Interactable = hasEntry && Hub.playerLevelController.playerLevel >= definition.requiredLevel;
        enterButton.Object.Active = isOpen;
        enterRedBadge.Active = enterButton.Interactable && isOpen;
        sweepButton.Object.Active = sweepRedBadge.Active = enterButton.Interactable && IsMastered(selectedLevel);
        addMoreEntriesButton.Object.Active = Used > 0;
        completePreviousLevel.Object.Active = !isOpen;
        if (!isOpen)
            completePreviousLevel.Text = ST.Text("lab_unlock", LabyrinthSettings.nextLevelUnlockConditionAsCompletePreviousLevelTimes - TimesCompleted(index));
    }

    private void RefreshInfo()
    {
        if (selectedLevel == 0)
            return;
        var definition = Definition;
        string entries = $"{Used} / {LabyrinthSettings.dailyFreeLabyrinth}";
        leftSideText.Text = string.Join(
            "<br>", ST.Text("daily_entry"), ST.Text("refresh_time_left"), ST.Text("required_level"), ST.Text("monster_level"), ST.Text("boss_level"));
        rightSideText.Text = string.Join(
            "<br>", Used >= LabyrinthSettings.dailyFreeLabyrinth ? Red(entries) : entries, Progress.GetTimeRemaining(LimitedUseageContent.Labyrinth),
            Hub.playerLevelController.playerLevel < definition.requiredLevel ? Red($"{definition.requiredLevel}") : $"{definition.requiredLevel}",
            $"{definition.enemyLevelRange.X} - {definition.enemyLevelRange.Y}", definition.bossLevel);

        static string Red(string text) => $"<color=red>{text}</color>";
    }

    /// <summary>Shows the affixes, which change every day.</summary>
    private void ShowAffixes()
    {
        var today = LabyrinthSettings.GetAffixesForLevel(selectedLevel - 1) ?? [];
        affixGroup.Object.Active = today.Count > 0;
        for (int i = 0; i < affixContainers.Length; i++)
        {
            affixContainers[i].Object.Active = i < today.Count;
            if (i < today.Count)
                affixContainers[i].SetData(today[i]);
        }
    }

    public void EnterButtonOnClick()
    {
        if (!canvasGroup.Interactable)
            return;
        if (Hub.player.IsUsingTestItem)
        {
            ST.UIManager.ShowTestItemText();
            return;
        }
        Progress.labyrinthData.lastPlayedLevel = selectedLevel;
        Hub.StartLabyrinth(selectedLevel);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        Close();
    }

    /// <summary>Gives the player the rewards of a run that they don't have to play.</summary>
    public void SweepButtonOnClick()
    {
        if (Used >= LabyrinthSettings.dailyFreeLabyrinth || !IsMastered(selectedLevel))
            return;
        var rewards = new RewardCollection().Grant(Definition.specificCatalyst, Definition.specificCatalystAmount);
        for (int i = 0; i < BigSweepRolls + SmallSweepRolls; i++)
            if (LabyrinthSettings.GetLabyrinthReward(i < BigSweepRolls, selectedLevel, Rng.Value) is { } reward)
                rewards.Grant(reward.currencyType, reward.amount);
        Hub.player.Object.GetInChildren<QVRelic>()?.GainXp(CalculateRelicXp(GameMode.Labyrinth, selectedLevel) / 2);
        Progress.ProgressStatistics(Statistics.LabyrinthCompleted, 1);
        ST.SaveManager.playerAccountData.shopData.heroPass.GainXp(GameProgressConfig.ShopSettings.HeroPass.heroPassXpPerLabCompletion);
        ST.UIManager.RewardsClaimed(rewards);
        Hub.labyrinthController.ExternalLabCompleteInvoke();
        Progress.UseLimit(LimitedUseageContent.Labyrinth);
        OnSelectedLevelChanged(selectedLevel - 1);
    }

    public void OnAddMoreEntriesButtonClicked() => ST.UIManager.ShowGenericPopUp(
        ST.Text("confirmation"), ST.Text("extra_entry_confirmation_desc"),
        [
            new(ST.Text("cancel"), ButtonGenericTypes.Negative),
            // Don't sell an entry if a new day has begun while the pop-up was open, because all entries are back.
            GenericPopUp.PopUpButton.ForGems(
                ST.Text("add"),
                ST.Doubled(LabyrinthSettings.BaseExtraLabyrinthDailyEntryPrice, Progress.GetUsedLimit(LimitedUseageContent.LabyrinthDailyEntryPurchase)),
                AddEntry, static () => Used > 0),
        ],
        350, hideCloseButtons: true);

    private void AddEntry()
    {
        Progress.RemoveUsedLimit(LimitedUseageContent.Labyrinth, 1);
        Progress.UseLimit(LimitedUseageContent.LabyrinthDailyEntryPurchase);
        ST.SaveManager.SavePlayerProgressData();
        if (this.Alive())
            OnSelectedLevelChanged(selectedLevel - 1);
    }
}
