using System.Numerics;

namespace Game;

// Event subscriptions, and tutorials for buttons that have just been unlocked.
public partial class MainMenuView
{
    private const int eternalRiftRequiredQuestId = 19;
    private const int loadOutRequiredQuestId = 21;
    private const int teleportBookQuestId = 33;
    private const int jewelRequiredQuestId = 79;

    private void Connect()
    {
        Hub.OnGameModeChange.While(this, OnGameModeChange);
        Hub.playerLevelController.OnPlayerLevelUp.While(this, OnPlayerLevelUp);
        Hub.loyaltyController.OrNull()?.OnMissionProgress.While(this, OnMissionProgress);
        ST.QuestManager.OrNull()?.OnQuestStart.While(this, OnQuestStart);
        ST.QuestManager.OrNull()?.OnQuestComplete.While(this, OnQuestComplete);
        if (Hub.prestigeController.OrNull() is not { } prestige)
            return;
        prestige.OnPrestigeLevelUp.While(this, UpdatePrestigeBanner);
        prestige.OnPrestigeRewardAvailable.While(this, prestigeRibbon.SetRedBadge);
        prestige.CheckProgressForCurrentTierTasks();
        UpdatePrestigeBanner();
    }

    private void OnGameModeChange(GameMode mode) => Refresh();

    private void OnMissionProgress(MissionType mission) => RefreshSpecificBadge(MenuButtonType.Tasks);

    private void OnPlayerLevelUp(int level)
    {
        if (level != prestigeRibbonLevel)
            return;
        InitializeOrUpdateMainMenuButtons();
        Introduce(
            "RewardsButtonTutorial", ButtonRect(MenuButtonType.Rewards), "tutorial_rewards_1", "tutorial_rewards_2",
            onStart: static () => ST.UIManager.joyStick.OrNull()?.OnPointerUp());
    }

    private void OnQuestStart(Quest quest)
    {
        if (quest.id != teleportBookQuestId)
            return;
        InitializeOrUpdateMainMenuButtons();
        Introduce("TutorialTeleportBookButton", ButtonRect(MenuButtonType.TeleportBook), "tutorial_teleport_book_4", "tutorial_teleport_book_5");
    }

    private void OnQuestComplete(Quest quest)
    {
        const int firstButtonQuest = 6;
        if (quest.id < firstButtonQuest)
            return;
        InitializeOrUpdateMainMenuButtons();
        switch (quest.id)
        {
            case eternalRiftRequiredQuestId:
                Introduce("LeftSideButtonGroupTutorial", leftSideButtonGroup, "tutorial_fast_access_1", "tutorial_fast_access_2");
                break;
            case jewelRequiredQuestId:
                Introduce("JewelButtonTutorial", ButtonRect(MenuButtonType.HallOfMight), "tutorial_jewel_1", "tutorial_jewel_2", opensAtTheEnd: true);
                break;
            case loadOutRequiredQuestId:
                Introduce(
                    "LoadOutTutorial", ButtonRect(MenuButtonType.Loadout), "tutorial_main_menu_loadout_1", "tutorial_main_menu_loadout_2", opensAtTheEnd: true);
                break;
        }
    }

    private RectTransform? ButtonRect(MenuButtonType type) => (RectTransform?)GetButtonInstance(type)?.button.Transform;

    /// <summary>Shows a tutorial with two steps, once per save.</summary>
    /// <param name="opensAtTheEnd">Whether the click that ends the second step also presses the button.</param>
    private void Introduce(
        string key, RectTransform? target, string firstText, string secondText, bool opensAtTheEnd = false, Action? onStart = null)
    {
        if (target is null || ST.TutorialManager.IsTutorialCompleted(key))
            return;
        if (ST.QuestManager.IsGoodbyeBeingSaid || ST.Hero?.disabledByUi == true || Hub.gameMode != GameMode.OpenWorld)
        {
            this.CallAfter(() => Introduce(key, target, firstText, secondText, opensAtTheEnd, onStart), 0.5f);
            return;
        }
        ST.UIManager.UIVisibleMode();
        ST.TutorialManager.QueueTutorial(
            [Step(firstText, StepEnd.Tap, Start), Step(secondText, opensAtTheEnd ? StepEnd.TapThrough : StepEnd.Tap, start: null)], key);

        // Shows the menu again, because it may have been hidden while the tutorial was waiting.
        void Start()
        {
            ST.UIManager.UIVisibleMode();
            onStart?.Invoke();
        }

        TutorialData Step(string text, StepEnd end, Action? start) => new(
            target, TutorialTargetType.RectTransformSSOverlay, ST.GetLocalizedString(LocalizationTable.Tutorial, text), Vector2.Zero, Vector2.Zero,
            end, onStart: start)
        {
            holdsButtons = true,
        };
    }
}
