namespace Game;

// Forging, refining and salvaging: their requirements, badges and tutorials.
public partial class HeroTab
{
    private const float BadgeInterval = 1;
    private const int ForgeQuest = 20, RefiningQuest = 32;
    private const string ForgeTutorial = "ForgingTutorial", RefiningTutorial = "RefiningTutorialA";

    public void ShouldEnableForgingButton() =>
        SetUpFeature(buttons.buttonForging, ForgeQuest, ST.QuestManager.IsQuestActiveOrCompleted(ForgeQuest), () => SwitchState(ViewState.Forge));

    public void ShouldEnableSalvagingButton() =>
        SetUpFeature(buttons.buttonSalvage, ForgeQuest, ST.QuestManager.IsQuestActiveOrCompleted(ForgeQuest), ST.UIManager.OpenSalvagePopUp);

    /// <summary>Updates the button for refining. Returns whether its tutorial should start.</summary>
    public bool ShouldEnableRefiningButton()
    {
        bool isLearned = ST.TutorialManager.IsTutorialCompleted(RefiningTutorial);
        bool isReached = ST.QuestManager.IsQuestActiveOrCompleted(RefiningQuest);
        SetUpFeature(buttons.buttonRefining, RefiningQuest, isLearned || isReached, () => SwitchState(ViewState.Refining));
        return !isLearned && isReached;
    }

    private static void SetUpFeature(GenericButton button, int quest, bool isOpen, Action open)
    {
        button.SetButtonVisibility(true);
        button.Object.ShowGray(!isOpen);
        button.SetButtonOnClick(_ =>
        {
            if (isOpen)
                open();
            else
                ShowBubble(button.Transform, QuestManager.GetOpensWithText(quest));
        });
    }

    // The badges are shown if an equipped item could be forged or refined now.

    public void CheckForRedBadgeRefiningAndForging()
    {
        if (currentState != ViewState.Inventory || (checkRedBadgeTimer += Time.Step) < BadgeInterval)
            return;
        checkRedBadgeTimer = 0;
        bool canRefine = false, canForge = false;
        foreach (var item in Inventory.activeEquipment.Values)
        {
            if (item is null || !item.isEquipped || item.itemType == ItemGreaterType.Relic || item.isTimedItem || item.isTestItem)
                continue;
            canRefine = canRefine || IsRefinable(item);
            canForge = canForge || IsForgeable(item);
            if (canRefine && canForge)
                break;
        }
        redBadgeRefining.Active = canRefine;
        redBadgeForging.Active = canForge;
    }

    private static bool IsRefinable(QVInventory.QVItemData item)
    {
        var quality = item.itemRefinementQuality.Value;
        return quality < ItemRefinementQuality.Exceptional
            && GameProgressConfig.CanAffordCostDetails(GameProgressConfig.GetRefineCostForItemRefinement(quality + 1, item.itemType))
            && GameProgressConfig.GetAppropriateResourcesForItem(quality, onlyCatalysts: true)
                .Exists(static catalyst => ST.CurrencyManager.GetAmount(catalyst) >= 1);
    }

    private static bool IsForgeable(QVInventory.QVItemData item)
    {
        var rank = item.itemGrade.Value;
        return rank < ItemRank.Eternal
            && ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel >= GameProgressConfig.GetRequiredForgingRiftLevelRequirement(rank + 1)
            && GameProgressConfig.CanAffordCostDetails(GameProgressConfig.GetForgeCostForItemRank(rank + 1, item.itemType));
    }

    public void CheckForTutorial()
    {
        if (!ST.TutorialManager.IsTutorialCompleted(ForgeTutorial) && ST.QuestManager.IsQuestActive(ForgeQuest))
            ST.TutorialManager.QueueTutorial(
            [
                Step(buttons.buttonSalvage, "tutorial_salvage_1", StepEnd.Tap),
                Step(buttons.buttonForging, "tutorial_forge_1", StepEnd.TapThrough),
            ], ForgeTutorial);
        if (ShouldEnableRefiningButton())
            ST.TutorialManager.QueueTutorial([Step(buttons.buttonRefining, "tutorial_refine_1", StepEnd.TapThrough)], RefiningTutorial);

        static TutorialData Step(GenericButton button, string key, StepEnd end) => new(
            button.Transform, TutorialTargetType.RectTransformSSCamera,
            ST.GetLocalizedString(LocalizationTable.Tutorial, key), default, default, end);
    }
}
