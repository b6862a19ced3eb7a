using System.Collections;
using System.Numerics;

namespace Game;

// Tutorials for new players, from the hero's arrival to his first talent. Each one subscribes to the event that starts the next.
public partial class GameplayManager
{
    private const int DummyLevel = 5;

    /// <summary>Seconds between the last tutorial about masteries and the one about leaving the mastery page.</summary>
    private const float LeavePageDelay = 6;

    /// <summary>The tutorial continues when the player hasn't looked at a talent for this many seconds, even if they could still spend points.</summary>
    private const float UndecidedSeconds = 15;

    /// <summary>The item that the training dummy drops.</summary>
    private const int FirstItemId = 41;

    /// <summary>Position of the first practice dummy. The others follow in a row.</summary>
    private static readonly Vector3 dummyPosition = new(2.9f, 0.2f, 9);

    private static readonly Vector2 questPanelFocus = new(55, 70), questPanelOffset = new(-115, -40);

    private static UIManager UI => ST.UIManager;

    private static TutorialManager Tutorials => ST.TutorialManager;

    private static string TutorialText(string key, params ReadOnlySpan<object?> args) => ST.GetLocalizedString(LocalizationTable.Tutorial, key, args);

    /// <summary>Releases the joystick, so that the hero stops.</summary>
    private static void ReleaseJoystick() => UI.joyStick.OrNull()?.OnPointerUp();

    private static void BlockClicks(bool block) => Tutorials.overallRaycastBlocker.Active = block;

    private static void ShowFooter()
    {
        if (UI.footer.Alive())
            UI.footer.Object.Active = true;
        UI.UIVisibleMode();
        UI.showMenuButton.Object.Active = false;
    }

    /// <summary>Lets the hero fight again after the camera has shown something.</summary>
    private void ResumeFighting()
    {
        player.HolsterWeapons(false);
        ShowAttackRange(true);
    }

    private static void SpawnDummies(EnemyType type, int count, float distance)
    {
        for (int i = 0; i < count; i++)
            ST.EnemyManager.InstantiateEnemy(
                type, dummyPosition + new Vector3(0, 0, distance * i), Rotations.FromEuler(0, -250, 0), ST.WorldManager.world, DummyLevel);
    }

    private static Transform? FooterButton(int tab) => UI.footer.OrNull()?.navigationTabs.ElementAtOrDefault(tab)?.tab.OrNull()?.Transform;

    /// <summary>Returns a tutorial step about a new quest in the quest list. The dummies for the quest appear when the step starts.</summary>
    private static TutorialData QuestPanelStep(string key, EnemyType dummy, int count, float distance) => new(
        UI.questPanel, TutorialTargetType.RectTransformSSOverlay, TutorialText(key), questPanelFocus, questPanelOffset,
        StepEnd.Tap, TextPlacement.Left, 500,
        onStart: () =>
        {
            ReleaseJoystick();
            SpawnDummies(dummy, count, distance);
        },
        completeOnStartInstead: true)
    {
        light = new(0, -95, 0, 45),
    };

    /// <summary>
    /// Returns a tutorial step about a quest arrow. The text is next to the arrow, because below the arrow it would cover what the arrow points at.
    /// </summary>
    private static TutorialData QuestArrowStep(int questId, string key, Vector2 offset, Action? onStart, Action onComplete) => new(
        target: null, TutorialTargetType.TransformWorld, TutorialText(key), new(140, 150), offset, StepEnd.Tap, TextPlacement.Right, 400, onStart, onComplete)
    {
        targetTrackerForNullPrevention = () => ST.QuestManager.GetPointerArrowForQuestId(questId),
    };

    /// <summary>Resumes interrupted tutorials, or starts the first one. Called when the hero has landed.</summary>
    public void CheckForOnBoardingTutorial()
    {
        player.OnPlayerHeroicLand -= CheckForOnBoardingTutorial;
        DummyQuestRelatedStuckPreventions_1();
        DummyQuestRelatedStuckPreventions_2();
        DummyQuestRelatedStuckPreventions_3();
        ResumeTutorials();
        if (Tutorials.IsTutorialCompleted("OnBoardingTutorial"))
            return;
        if (UI.footer.Alive())
            UI.footer.Object.Active = false;
        UI.UIPlayMode();
        UI.showMenuButton.Object.Active = false;
        ShowAttackRange(false);
        canPlayerReceiveQuests = false;
        var questGiver = ST.QuestManager.GetExistingQuestNpc(0).OrNull()?.Transform;
        var stick = player.joystick;
        stick.SetInteractable(false);
        // Place the joystick so low that the text above it doesn't cover the hero. In a wide window there is no space for that, so the text is next to the
        // joystick, and the finger is hidden.
        stick.background.AnchoredPosition = new(0, UI.GetSize().Y * 0.22f);
        bool hasWalked = false;
        Tutorials.QueueTutorial(
        [
            new(player.Transform, TutorialTargetType.TransformWorld, TutorialText("OnBoardingTutorial_01"), new(120, 170), new(0, 20), StepEnd.Tap,
                onComplete: () => this.CallAfter(() => stick.SetInteractable(true), 0.1f))
            {
                zoom = 0.85f,
            },
            new(stick.background, TutorialTargetType.RectTransformSSOverlay, TutorialText("OnBoardingTutorial_02", Keys.StickNames), new(125, 125), default,
                StepEnd.Action, Canvas.IsWide ? TextPlacement.Right : TextPlacement.Above,
                onStart: () =>
                {
                    stick.ShowJoystick();
                    this.CallAfter(() =>
                    {
                        if (!hasWalked)
                            stick.OnDragging += Tutorials.OnExternalActionTriggered;
                    }, 0.5f);
                },
                onComplete: () =>
                {
                    hasWalked = true;
                    stick.OnDragging -= Tutorials.OnExternalActionTriggered;
                },
                delayBeforeNextStep: 1, fingerAlpha: Canvas.IsWide ? 0 : 1),
            new(questGiver, TutorialTargetType.TransformWorld, TutorialText("OnBoardingTutorial_03"), new(400, 400), new(0, 25), StepEnd.TapThrough,
                onComplete: () => this.CallAfter(() => canPlayerReceiveQuests = true, 1))
            {
                pan = (1, 0.5f),
            },
        ], "OnBoardingTutorial");
    }

    // If the player closed the game during one of these quests, these methods create the dummies that are still needed.

    private static void DummyQuestRelatedStuckPreventions_1() => RestoreDummies("OnBoardingQuestTutorial", 0, EnemyType.PracticeDummy, 3.5f);

    private static void DummyQuestRelatedStuckPreventions_2() => RestoreDummies("SecondQuestTutorial", 1, EnemyType.TrainingDummy, 0);

    private static void DummyQuestRelatedStuckPreventions_3() => RestoreDummies("ThirdQuestTutorial", 2, EnemyType.TargetDummy, 3.5f);

    private static void RestoreDummies(string tutorialKey, int questId, EnemyType type, float distance)
    {
        var quests = ST.QuestManager;
        if (Tutorials.IsTutorialCompleted(tutorialKey) && !quests.IsQuestCompleted(questId)
            && quests.GetActiveQuestById(questId) is { objectives: [var goal, ..] })
            SpawnDummies(type, goal.targetAmount - goal.activeAmount, distance);
    }

    /// <summary>Continues tutorials that the player interrupted by closing the game. The queue of tutorials isn't saved.</summary>
    private void ResumeTutorials()
    {
        var quests = ST.QuestManager;
        // Players who closed the game before their first fight still learn how to fight.
        if (quests.GetActiveQuestById(0) is { state: QuestState.InProgress } && Tutorials.IsTutorialCompleted("OnBoardingQuestTutorial"))
            player.targeter.OnTargetAcquired += OnTargetAcquiredTutorial;
        foreach (var quest in quests.GetPlayerQuestSaveData().activeQuests.ToArray())
            OnQuestStart(quest);
        if (quests.IsQuestCompleted(3))
            return;
        if (quests.GetActiveQuestById(1) is { state: QuestState.InProgress } && Tutorials.IsTutorialCompleted("SecondQuestTutorial"))
            AwaitTarget(OnTargetAcquiredTutorialTraininDummy);
        // Explain the first item again, unless the player has already been asked to equip it. They may have closed the game while the bag was open.
        else if ((quests.IsQuestCompleted(1) || quests.IsQuestObjectivesComplete(1)) && !Tutorials.IsTutorialCompleted("UpgradeItem"))
            AwaitFirstItem();
        if (quests.IsQuestCompleted(2) && !Tutorials.IsTutorialCompleted("MasteryTabTutorial2"))
            RunMasteryLevelUpSequence();
    }

    /// <summary>Explains the first item as soon as the hero has it, which may already be the case.</summary>
    private void AwaitFirstItem()
    {
        if (player.inventory.GetItemCountInBag() > 0)
            Run(ExplainFirstItem());
        else
            OnItemLoot += OnItemLootTutorial;
    }

    public void OnQuestStart(Quest startedQuest)
    {
        CheckForFirstQuestTutorial(startedQuest);
        CheckForSecondQuestTutorial(startedQuest);
        CheckForThirdQuestTutorial(startedQuest);
    }

    /// <summary>Does nothing, because no tutorial starts at the end of a quest.</summary>
    public void OnQuestComplete(Quest completedQuest) { }

    public void CheckForFirstQuestTutorial(Quest quest)
    {
        if (quest.id != 0 || Tutorials.IsTutorialCompleted("OnBoardingQuestTutorial"))
            return;
        var quests = ST.QuestManager;
        Tutorials.QueueTutorial(
        [
            QuestPanelStep("OnBoardingQuestTutorial_01", EnemyType.PracticeDummy, 3, 3.5f),
            new(target: null, TutorialTargetType.RectTransformSSOverlay, TutorialText("QuestTutorialExtra_09"), new(80, 40), new(25, -75), StepEnd.Action,
                TextPlacement.Left, 500,
                onStart: () =>
                {
                    player.joystick.ShowJoystick();
                    quests.OnQuestTrackToggle += CheckForQuestTrack;
                },
                onComplete: () =>
                {
                    BlockClicks(true);
                    quests.OnQuestTrackToggle -= CheckForQuestTrack;
                    // The next step is about the arrow, so the arrow must also appear if the player has skipped this step.
                    if (quests.GetPanelQuestDisplay(quest) is { isTracking: false } entry)
                        quests.TrackQuestToggle(entry, true);
                },
                delayBeforeNextStep: 0.5f)
            {
                targetTrackerForNullPrevention = () => UI.questPanel.Object.GetInChildren<QuestPanelDisplay>()?.Transform,
            },
            QuestArrowStep(0, "QuestTutorialExtra_10", new(-25, -20), () => BlockClicks(false), () =>
            {
                // If the hero already has a target, explain it immediately. Otherwise the tutorial would interrupt his fight a moment later.
                if (player.targeter.activeTargets.FirstOrDefault() is { } target)
                    OnTargetAcquiredTutorial(target);
                else
                    player.targeter.OnTargetAcquired += OnTargetAcquiredTutorial;
            }),
        ], "OnBoardingQuestTutorial");

        static void CheckForQuestTrack(Quest trackedQuest)
        {
            if (trackedQuest.id == 0)
                Tutorials.OnExternalActionTriggered();
        }
    }

    /// <summary>Calls a handler for each target that the hero already has or finds later.</summary>
    private void AwaitTarget(Action<QVActor> handler)
    {
        player.targeter.OnTargetAcquired += handler;
        foreach (var target in player.targeter.activeTargets.ToArray())
            handler(target);
    }

    public void OnTargetAcquiredTutorial(QVActor acquiredTarget)
    {
        // Unsubscribe immediately, because the hero may find a second target before the tutorial starts.
        player.targeter.OnTargetAcquired -= OnTargetAcquiredTutorial;
        if (Tutorials.IsTutorialCompleted("OnTargetAcquiredTutorial"))
            return;
        Tutorials.QueueTutorial(
        [
            new(acquiredTarget.Transform, TutorialTargetType.TransformWorld, TutorialText("QuestTutorialExtra_11"), new(200, 200), new(0, 20), StepEnd.Tap,
                onStart: () => player.HolsterWeapons(true))
            {
                pan = (0.5f, 0.25f),
            },
            new(player.Transform, TutorialTargetType.TransformWorld, TutorialText("OnBoardingQuestTutorial_03"), new(200, 200), new(0, 20), StepEnd.Tap,
                onComplete: ResumeFighting)
            {
                pan = (0.25f, 0),
                zoom = 0.85f,
            },
        ], "OnTargetAcquiredTutorial");
    }

    public void CheckForSecondQuestTutorial(Quest quest)
    {
        if (quest.id != 1 || Tutorials.IsTutorialCompleted("SecondQuestTutorial"))
            return;
        Tutorials.QueueTutorial(
        [
            QuestPanelStep("QuestTutorialExtra_01", EnemyType.TrainingDummy, 1, 0),
            QuestArrowStep(1, "QuestTutorialExtra_02", new(30, 15), onStart: null, () => AwaitTarget(OnTargetAcquiredTutorialTraininDummy)),
        ], "SecondQuestTutorial");
    }

    /// <summary>Ignores all enemies except the training dummy, because only the dummy drops the first item.</summary>
    private void OnTargetAcquiredTutorialTraininDummy(QVActor acquiredTarget)
    {
        if (acquiredTarget is not Enemy { type: EnemyType.TrainingDummy })
            return;
        player.targeter.OnTargetAcquired -= OnTargetAcquiredTutorialTraininDummy;
        ST.EnemyManager.OnEnemyDeath += FirstItemDropTutorial;
        if (Tutorials.IsTutorialCompleted("SecondQuestTutorial2"))
            return;
        Tutorials.QueueTutorial(
        [
            new(acquiredTarget.Transform, TutorialTargetType.TransformWorld, TutorialText("QuestTutorialExtra_03"), new(200, 200), new(0, 20), StepEnd.Tap,
                onStart: () => player.HolsterWeapons(true),
                onComplete: () =>
                {
                    player.teaching.Set(Tutorials, false);
                    ResumeFighting();
                })
            {
                pan = (0.3f, 0.25f),
            },
        ], "SecondQuestTutorial2");
    }

    public void CheckForThirdQuestTutorial(Quest quest)
    {
        if (quest.id != 2 || Tutorials.IsTutorialCompleted("ThirdQuestTutorial"))
            return;
        Tutorials.QueueTutorial(
        [
            QuestPanelStep("QuestTutorialExtra_12", EnemyType.TargetDummy, 2, 4),
        ], "ThirdQuestTutorial");
    }

    private void FirstItemDropTutorial(Enemy deadEnemy)
    {
        if (deadEnemy.type != EnemyType.TrainingDummy)
            return;
        ST.EnemyManager.OnEnemyDeath -= FirstItemDropTutorial;
        // The arrows of quests stay hidden until the player has opened the hero page or skipped that step.
        ST.QuestManager.arrowTrackTempDisabled = true;
        var drop = SpawnItem(FirstItemId, deadEnemy.Transform.Position, ItemRank.Rare, 5, ItemRefinementQuality.Normal, 1.25f);
        drop.cantBeLooted = true;
        Tutorials.QueueTutorial(
        [
            new(drop.Transform, TutorialTargetType.TransformWorld, TutorialText("QuestTutorialExtra_04"), new(390, 350), new(0, 95), StepEnd.Tap)
            {
                pan = (0.5f, 0.25f),
            },
            new(player.Transform, TutorialTargetType.TransformWorld, TutorialText("QuestTutorialExtra_05"), new(200, 200), new(0, 20), StepEnd.Tap,
                onStart: ReleaseJoystick,
                onComplete: () =>
                {
                    drop.cantBeLooted = false;
                    OnItemLoot += OnItemLootTutorial;
                })
            {
                zoom = 0.75f,
            },
        ], "FirstItemDropTutorial");
    }

    private void OnItemLootTutorial(ItemDropController item)
    {
        if (player.inventory.GetInventory().All(static i => i.isEquipped))
            return;
        OnItemLoot -= OnItemLootTutorial;
        Run(ExplainFirstItem());
    }

    /// <summary>Waits until no other tutorial is running and the hero isn't fighting, because the player may already have begun the next quest.</summary>
    private IEnumerator ExplainFirstItem()
    {
        const float pauseSeconds = 0.6f;
        for (float free = 0; free < pauseSeconds; free += Time.Step)
        {
            if (Tutorials.tutorialActive || Tutorials.overallRaycastBlocker.Active || !player.CanOperate || player.targeter.OrNull()?.activeTargets.Count > 0)
                free = 0;
            yield return null;
        }
        RunItemLootedTutorialSequence();
    }

    public void RunItemLootedTutorialSequence()
    {
        Tutorials.QueueTutorial(
        [
            new(FooterButton(FooterController.Hero), TutorialTargetType.RectTransformSSOverlay, TutorialText("QuestTutorialExtra_06"), new(-5, 85), new(0, 30),
                StepEnd.Action, TextPlacement.Above,
                onStart: () =>
                {
                    ReleaseJoystick();
                    ShowFooter();
                    UI.OnFooterTabSelected += OnFooterTabSelected;
                },
                onComplete: () =>
                {
                    BlockClicks(true);
                    // Don't wait until the player has equipped the item, because they may never do it.
                    ST.QuestManager.arrowTrackTempDisabled = false;
                })
            {
                targetTrackerForNullPrevention = () => FooterButton(FooterController.Hero),
                bringsTarget = true,
            },
        ], "ItemLootedTutorial");

        void OnFooterTabSelected(int tab)
        {
            if (tab != FooterController.Hero)
                return;
            Tutorials.OnExternalActionTriggered();
            UI.OnFooterTabSelected -= OnFooterTabSelected;
            StartInventoryTutorial();
        }
    }

    public static void StartInventoryTutorial()
    {
        if (Tutorials.IsTutorialCompleted("UpgradeItem"))
        {
            BlockClicks(false);
            return;
        }
        Tutorials.QueueTutorial(
        [
            new(target: null, TutorialTargetType.RectTransformSSCamera, TutorialText("QuestTutorialExtra_07"), default, default, StepEnd.TapOnTarget,
                onStart: () => BlockClicks(false), completeOnExternalAction: true)
            {
                targetTrackerForNullPrevention = () => UI.HeroTab.OrNull()?.inventoryOnUi.Find(static slot => slot.itemData?.isEquipped == false)?.Transform,
            },
        ], "InventoryTutorial");
    }

    /// <summary>Called by the item window when its tutorial has led the player to equip the first item.</summary>
    public void RunTutorialAfterFirstItemEquip()
    {
        if (Tutorials.IsTutorialCompleted("FirstItemEquipTutorial"))
            return;
        Tutorials.QueueTutorial(
        [
            new(FooterButton(FooterController.Hero), TutorialTargetType.RectTransformSSOverlay, TutorialText("QuestTutorialExtra_08"), new(90, 170), new(0, 30),
                StepEnd.TapOnTarget, TextPlacement.Above,
                onComplete: static () =>
                {
                    if (ST.QuestManager.GetExistingQuestNpc(1) is { } npc)
                        npc.Object.Active = true;
                    ST.QuestManager.arrowTrackTempDisabled = false;
                }),
        ], "FirstItemEquipTutorial");
    }

    /// <summary>Leads the player to the first talent. Called when the hero has reached his first mastery level.</summary>
    public void RunMasteryLevelUpSequence()
    {
        Tutorials.QueueTutorial(
        [
            new(player.Transform, TutorialTargetType.TransformWorld, TutorialText("MasteryTutorialExtra_01"), new(200, 200), new(0, 20), StepEnd.Tap,
                onStart: ReleaseJoystick),
            new(FooterButton(FooterController.Mastery), TutorialTargetType.RectTransformSSOverlay, TutorialText("MasteryTutorialExtra_02"), new(-5, 85),
                new(0, 30), StepEnd.Action, TextPlacement.Above,
                onStart: () =>
                {
                    ReleaseJoystick();
                    ShowFooter();
                    UI.OnFooterTabSelected += OnFooterTabSelected;
                },
                onComplete: () => BlockClicks(true), fingerAlpha: 0)
            {
                targetTrackerForNullPrevention = () => FooterButton(FooterController.Mastery),
            },
        ], "MasteryLevelUpTutorial");

        void OnFooterTabSelected(int tab)
        {
            if (tab != FooterController.Mastery)
                return;
            Tutorials.OnExternalActionTriggered();
            UI.OnFooterTabSelected -= OnFooterTabSelected;
            StartMasteryTabTutorial();
        }
    }

    public void StartMasteryTabTutorial()
    {
        if (Tutorials.IsTutorialCompleted("MasteryTabTutorial2"))
        {
            BlockClicks(false);
            return;
        }
        Tutorials.QueueTutorial(
        [
            new(target: null, TutorialTargetType.RectTransformSSCamera, TutorialText("MasteryTutorialExtra_03"), default, default, StepEnd.Tap,
                onStart: () => this.CallAfter(() => BlockClicks(false), 0.5f))
            {
                targetTrackerForNullPrevention = static () => UI.MasteryTab.OrNull()?.activeMasteryDetails.Transform,
            },
            new(target: null, TutorialTargetType.RectTransformSSCamera, TutorialText("MasteryTutorialExtra_04"), default, default, StepEnd.Action,
                onStart: () => UI.MasteryTab!.OnTalentPopUp += OnTalentPopUp, onComplete: () => BlockClicks(true))
            {
                targetTrackerForNullPrevention = static () => UI.MasteryTab.OrNull()?.GetFirstAvailableTalentSlot(),
            },
        ], "MasteryTabTutorial");
    }

    private void OnTalentPopUp()
    {
        var tab = UI.MasteryTab!;
        tab.OnTalentPopUp -= OnTalentPopUp;
        Tutorials.OnExternalActionTriggered();
        Tutorials.QueueTutorial(
        [
            new(tab.tooltip.rect, TutorialTargetType.RectTransformSSCamera, TutorialText("MasteryTutorialExtra_05"), new(500, 270), default, StepEnd.Tap,
                onStart: () => BlockClicks(false))
            {
                // In a portrait window the tooltip is above its talent, which must be bright as well.
                light = new(-235, -130, -235, Canvas.IsWide ? -130 : 0),
            },
            // The whole button must be clickable, because clicking it is the only way to continue.
            new(tab.tooltip.upgradeRankButton.Transform, TutorialTargetType.RectTransformSSCamera, TutorialText("MasteryTutorialExtra_06"), new(20), default,
                StepEnd.Action,
                onStart: () => ST.MasteryManager.OnActiveTalentsUpdate += OnActiveTalentsUpdate,
                onComplete: () => tab.ShowToolTip(active: false, ignoreAnimation: false)),
        ], "MasteryTabTutorial2");
    }

    private void OnActiveTalentsUpdate()
    {
        // Ignore updates right after the start of the step. They don't come from the click that the tutorial is waiting for.
        if (Tutorials.completeStepDelay)
            return;
        ST.MasteryManager.OnActiveTalentsUpdate -= OnActiveTalentsUpdate;
        Tutorials.OnExternalActionTriggered();
        Run(ShowOtherMasteries());
    }

    private IEnumerator ShowOtherMasteries()
    {
        yield return WaitWhileSpendingPoints(0);
        if (!IsOnMasteryTab)
            yield break;
        var tab = UI.MasteryTab!;
        // If the player has already opened this tab, skip the step that waits for it.
        if (tab.currentView == MasteryTab.Views.AllMasteries)
        {
            Run(ShowWayOut());
            yield break;
        }
        Tutorials.QueueTutorial(
        [
            new(
                tab.allMasteriesTab.Transform, TutorialTargetType.RectTransformSSCamera,
                TutorialText("MasteryTutorialExtra_07"), default, default, StepEnd.Action,
                onStart: () => tab.OnTabChange += OnAllMasteriesTabChange, onComplete: () => tab.ShowToolTip(active: false, ignoreAnimation: false)),
        ], "MasteryTabTutorial4");
    }

    private void OnAllMasteriesTabChange()
    {
        UI.MasteryTab!.OnTabChange -= OnAllMasteriesTabChange;
        Tutorials.OnExternalActionTriggered();
        Run(ShowWayOut());
    }

    /// <summary>Shows how to leave the mastery page, unless the player has already left it.</summary>
    private IEnumerator ShowWayOut()
    {
        yield return WaitWhileSpendingPoints(LeavePageDelay);
        if (!IsOnMasteryTab)
            yield break;
        Tutorials.QueueTutorial(
        [
            new(
                FooterButton(FooterController.World), TutorialTargetType.RectTransformSSOverlay,
                TutorialText("MasteryTutorialExtra_08"), new(-5, 85), new(0, 30), StepEnd.TapThrough, TextPlacement.Above),
        ], "MasteryTabTutorial5");
    }

    private static bool IsOnMasteryTab => UI.MasteryTab.OrNull()?.Object.ActiveInHierarchy == true;

    /// <summary>Waits until the player has spent all points, hasn't looked at a talent for a while, or has left the page.</summary>
    private static IEnumerator WaitWhileSpendingPoints(float minIdleSeconds)
    {
        for (float idle = 0; IsOnMasteryTab; idle += Time.Step)
        {
            var tab = UI.MasteryTab!;
            if (tab.tooltip.Object.Active)
                idle = 0;
            else if (idle >= (tab.CanSpendPoints ? UndecidedSeconds : minIdleSeconds))
                yield break;
            yield return null;
        }
    }
}
