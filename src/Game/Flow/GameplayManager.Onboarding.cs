using System.Collections;
using System.Numerics;

namespace Game;

// The first minutes of a new player: from the landing to the first quests, dummies, find and talent. Each link subscribes the next one.
public partial class GameplayManager
{
    private const int DummyLevel = 5;

    /// <summary>Seconds after the last word on masteries.</summary>
    private const float WayOutDelay = 6;

    /// <summary>Seconds without a look at a talent: whoever has points left by then won't spend them now.</summary>
    private const float Undecided = 15;

    /// <summary>What the training dummy drops.</summary>
    private const int FirstItemId = 41;

    /// <summary>Where the practice dummies stand; several of them in a row.</summary>
    private static readonly Vector3 dummyPlace = new(2.9f, 0.2f, 9);

    private static readonly Vector2 questPanelFocus = new(55, 70), questPanelOffset = new(-115, -40);

    private static UIManager UI => ST.UIManager;

    private static TutorialManager Tutorials => ST.TutorialManager;

    private static string TutorialText(string key, params ReadOnlySpan<object?> args) => ST.GetLocalizedString(LocalizationTable.Tutorial, key, args);

    // What the steps do.

    /// <summary>Ends a running drag, so that the hero stands still.</summary>
    private static void ReleaseJoystick() => UI.joyStick.OrNull()?.OnPointerUp();

    private static void EnableJoystickSoon(GameplayManager hub) => hub.CallAfter(() => UI.joyStick.OrNull()?.SetInteractable(true), 0.1f);

    private static void BlockTouches(bool block) => Tutorials.overallRaycastBlocker.Active = block;

    /// <summary>
    /// The camera looks at something after a moment; if that has gone meanwhile it stays as it is. Only the last of several requests counts, so that
    /// a lesson that is skipped can take back its own.
    /// </summary>
    private void LookAtAfter(float seconds, Func<Transform?> target) => this.OnceSoon("LookAt", () =>
    {
        if (target() is { } place && place.Alive())
            ST.CameraManager.BindCurrentCameraTo(place);
    }, seconds);

    private void LookAtPlayerAfter(float seconds) => LookAtAfter(seconds, () => player.Transform);

    private static void ShowFooter()
    {
        if (UI.footer.Alive())
            UI.footer.Object.Active = true;
        UI.UIVisibleMode();
        UI.showMenuButton.Object.Active = false;
    }

    /// <summary>Back to fighting after a look at something.</summary>
    private void ArmAgain()
    {
        player.HolsterWeapons(false);
        ShowAttackRange(true);
        ST.CameraManager.ResetZoom(0.5f);
        EnableJoystickSoon(this);
    }

    private static void SpawnDummies(EnemyType type, int count, float distance)
    {
        for (int i = 0; i < count; i++)
            ST.EnemyManager.InstantiateEnemy(
                type, dummyPlace + new Vector3(0, 0, distance * i), Rotations.FromEuler(0, -250, 0), ST.WorldManager.world, DummyLevel);
    }

    private static Transform? FooterButton(int tab) => UI.footer.OrNull()?.navigationTabs.ElementAtOrDefault(tab)?.tab.OrNull()?.Transform;

    private static TutorialData QuestPanelStep(string key, Action onStart) => new(
        UI.questPanel, TutorialTargetType.RectTransformSSOverlay, TutorialText(key), questPanelFocus, questPanelOffset,
        StepEnd.Tap, TextPlacement.Left, 500, onStart, completeOnStartInstead: true)
    {
        light = new(0, -95, 0, 45),
    };

    /// <summary>The words stand beside the arrow: below it is what it points at.</summary>
    private static TutorialData QuestArrowStep(int questId, string key, Vector2 offset, Action? onStart, Action onComplete) => new(
        null, TutorialTargetType.TransformWorld, TutorialText(key), new(140, 150), offset, StepEnd.Tap, TextPlacement.Right, 400, onStart, onComplete)
    {
        targetTrackerForNullPrevention = () => ST.QuestManager.GetPointerArrowForQuestId(questId),
    };

    // The landing.

    public void CheckForOnBoardingTutorial()
    {
        player.OnPlayerHeroicLand -= CheckForOnBoardingTutorial;
        DummyQuestRelatedStuckPreventions_1();
        DummyQuestRelatedStuckPreventions_2();
        DummyQuestRelatedStuckPreventions_3();
        ResumeLessons();
        if (Tutorials.IsTutorialCompleted("OnBoardingTutorial"))
            return;
        if (UI.footer.Alive())
            UI.footer.Object.Active = false;
        UI.UIPlayMode();
        UI.showMenuButton.Object.Active = false;
        ShowAttackRange(false);
        canPlayerReceiveQuests = false;
        var camera = ST.CameraManager;
        var questGiver = ST.QuestManager.GetExistingQuestNpc(0).OrNull()?.Transform;
        var stick = player.joystick;
        stick.SetInteractable(false);
        // So low that the words above it leave the hero in sight. A wide window has no room for them there: they stand beside it, without a hand.
        stick.background.AnchoredPosition = new(0, UI.GetSize().Y * 0.22f);
        bool hasWalked = false;
        Tutorials.QueueTutorial(
        [
            new(player.Transform, TutorialTargetType.TransformWorld, TutorialText("OnBoardingTutorial_01"), new(120, 170), new(0, 20), StepEnd.Tap,
                onStart: () => camera.Zoom(0.85f, 0.75f),
                onComplete: () =>
                {
                    camera.ResetZoom(0.5f);
                    EnableJoystickSoon(this);
                }),
            new(stick.background, TutorialTargetType.RectTransformSSOverlay, TutorialText("OnBoardingTutorial_02", Keys.StickNames), new(125, 125), default,
                StepEnd.Deed, Canvas.IsWide ? TextPlacement.Right : TextPlacement.Above,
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
                onStart: () =>
                {
                    camera.SmoothCamera(true);
                    ReleaseJoystick();
                    LookAtAfter(1, () => questGiver);
                },
                onComplete: () =>
                {
                    camera.SmoothCamera(false);
                    LookAtPlayerAfter(0.5f);
                    this.CallAfter(() => canPlayerReceiveQuests = true, 1);
                }),
        ], "OnBoardingTutorial");
    }

    // Whoever left the game in the middle of these quests finds as many dummies as they still need.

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

    /// <summary>Lessons wait for each other in a queue that no save keeps: what was still to come begins again.</summary>
    private void ResumeLessons()
    {
        var quests = ST.QuestManager;
        // Who left before his first fight still learns how to fight.
        if (quests.GetActiveQuestById(0) is { state: QuestState.InProgress } && Tutorials.IsTutorialCompleted("OnBoardingQuestTutorial"))
            player.targeter.OnTargetAcquired += OnTargetAcquiredTutorial;
        foreach (var quest in quests.GetPlayerQuestSaveData().activeQuests.ToArray())
            OnQuestStart(quest);
        if (quests.IsQuestCompleted(3))
            return;
        if (quests.GetActiveQuestById(1) is { state: QuestState.InProgress } && Tutorials.IsTutorialCompleted("SecondQuestTutorial"))
            AwaitTarget(OnTargetAcquiredTutorialTraininDummy);
        // Until he has been told to put it on: he may have ended the game over his open bag.
        else if ((quests.IsQuestCompleted(1) || quests.IsQuestObjectivesComplete(1)) && !Tutorials.IsTutorialCompleted("UpgradeItem"))
            AwaitFirstFind();
        if (quests.IsQuestCompleted(2) && !Tutorials.IsTutorialCompleted("MasteryTabTutorial2"))
            RunMasteryLevelUpSequence();
    }

    /// <summary>It may be in the bag already.</summary>
    private void AwaitFirstFind()
    {
        if (player.inventory.GetItemCountInBag() > 0)
            Run(ExplainFirstFind());
        else
            OnItemLoot += OnItemLootTutorial;
    }

    // Quests.

    public void OnQuestStart(Quest startedQuest)
    {
        CheckForFirstQuestTutorial(startedQuest);
        CheckForSecondQuestTutorial(startedQuest);
        CheckForThirdQuestTutorial(startedQuest);
    }

    /// <summary>Nothing hangs on the end of a quest yet.</summary>
    public void OnQuestComplete(Quest completedQuest) { }

    public void CheckForFirstQuestTutorial(Quest quest)
    {
        if (quest.id != 0 || Tutorials.IsTutorialCompleted("OnBoardingQuestTutorial"))
            return;
        var quests = ST.QuestManager;
        Tutorials.QueueTutorial(
        [
            QuestPanelStep("OnBoardingQuestTutorial_01", () =>
            {
                ReleaseJoystick();
                SpawnDummies(EnemyType.PracticeDummy, 3, 3.5f);
            }),
            new(null, TutorialTargetType.RectTransformSSOverlay, TutorialText("QuestTutorialExtra_09"), new(80, 40), new(25, -75), StepEnd.Deed,
                TextPlacement.Left, 500,
                onStart: () =>
                {
                    player.joystick.ShowJoystick();
                    quests.OnQuestTrackToggle += CheckForQuestTrack;
                },
                onComplete: () =>
                {
                    BlockTouches(true);
                    quests.OnQuestTrackToggle -= CheckForQuestTrack;
                },
                delayBeforeNextStep: 0.5f)
            {
                targetTrackerForNullPrevention = () => UI.questPanel.Object.GetInChildren<QuestPanelDisplay>()?.Transform,
            },
            // If the hero has a target already, the next lesson starts with his next target, after the first shots.
            QuestArrowStep(
                0, "QuestTutorialExtra_10", new(-25, -20), () => BlockTouches(false), () => player.targeter.OnTargetAcquired += OnTargetAcquiredTutorial),
        ], "OnBoardingQuestTutorial");

        static void CheckForQuestTrack(Quest trackedQuest)
        {
            if (trackedQuest.id == 0)
                Tutorials.OnExternalActionTriggered();
        }
    }

    /// <summary>A hero who stands beside the dummies has his target already.</summary>
    private void AwaitTarget(Action<QVActor> handler)
    {
        player.targeter.OnTargetAcquired += handler;
        foreach (var target in player.targeter.activeTargets.ToArray())
            handler(target);
    }

    public void OnTargetAcquiredTutorial(QVActor acquiredTarget)
    {
        // At once: a second target may come before the lesson begins.
        player.targeter.OnTargetAcquired -= OnTargetAcquiredTutorial;
        if (Tutorials.IsTutorialCompleted("OnTargetAcquiredTutorial"))
            return;
        var camera = ST.CameraManager;
        Tutorials.QueueTutorial(
        [
            new(acquiredTarget.Transform, TutorialTargetType.TransformWorld, TutorialText("QuestTutorialExtra_11"), new(200, 200), new(0, 20), StepEnd.Tap,
                onStart: () => LookAtTarget(acquiredTarget, 0.5f),
                onComplete: () => LookAtPlayerAfter(0.25f)),
            new(player.Transform, TutorialTargetType.TransformWorld, TutorialText("OnBoardingQuestTutorial_03"), new(200, 200), new(0, 20), StepEnd.Tap,
                onStart: () => camera.Zoom(0.85f, 0.75f),
                onComplete: () =>
                {
                    camera.SmoothCamera(false);
                    ArmAgain();
                }),
        ], "OnTargetAcquiredTutorial");
    }

    private void LookAtTarget(QVActor target, float after)
    {
        player.HolsterWeapons(true);
        ST.CameraManager.SmoothCamera(true);
        ReleaseJoystick();
        LookAtAfter(after, () => target.OrNull()?.Transform);
    }

    public void CheckForSecondQuestTutorial(Quest quest)
    {
        if (quest.id != 1 || Tutorials.IsTutorialCompleted("SecondQuestTutorial"))
            return;
        Tutorials.QueueTutorial(
        [
            QuestPanelStep("QuestTutorialExtra_01", () =>
            {
                ReleaseJoystick();
                SpawnDummies(EnemyType.TrainingDummy, 1, 0);
            }),
            QuestArrowStep(1, "QuestTutorialExtra_02", new(30, 15), null, () => AwaitTarget(OnTargetAcquiredTutorialTraininDummy)),
        ], "SecondQuestTutorial");
    }

    /// <summary>Only the dummy counts as the target: other enemies come by as well, but none of them has the first find.</summary>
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
                onStart: () =>
                {
                    player.disabledByTutorial = true;
                    LookAtTarget(acquiredTarget, 0.3f);
                },
                onComplete: () =>
                {
                    ST.CameraManager.SmoothCamera(false);
                    LookAtPlayerAfter(0.25f);
                    player.disabledByTutorial = false;
                    ArmAgain();
                }),
        ], "SecondQuestTutorial2");
    }

    public void CheckForThirdQuestTutorial(Quest quest)
    {
        if (quest.id != 2 || Tutorials.IsTutorialCompleted("ThirdQuestTutorial"))
            return;
        Tutorials.QueueTutorial(
        [
            QuestPanelStep("QuestTutorialExtra_12", () =>
            {
                ReleaseJoystick();
                SpawnDummies(EnemyType.TargetDummy, 2, 4);
            }),
        ], "ThirdQuestTutorial");
    }

    // The first find.

    private void FirstItemDropTutorial(Enemy deadEnemy)
    {
        if (deadEnemy.type != EnemyType.TrainingDummy)
            return;
        ST.EnemyManager.OnEnemyDeath -= FirstItemDropTutorial;
        // Until the find is worn; without one nothing would bring the arrows back.
        ST.QuestManager.arrowTrackTempDisabled = true;
        var camera = ST.CameraManager;
        var drop = SpawnItem(FirstItemId, deadEnemy.Transform.Position, ItemRank.Rare, 5, ItemRefinementQuality.Normal, 1.25f);
        drop.cantBeLooted = true;
        Tutorials.QueueTutorial(
        [
            new(drop.Transform, TutorialTargetType.TransformWorld, TutorialText("QuestTutorialExtra_04"), new(390, 350), new(0, 95), StepEnd.Tap,
                onStart: () =>
                {
                    camera.SmoothCamera(true);
                    ReleaseJoystick();
                    LookAtAfter(0.5f, () => drop.OrNull()?.Transform);
                },
                onComplete: () =>
                {
                    camera.SmoothCamera(false);
                    LookAtPlayerAfter(0.25f);
                }),
            new(player.Transform, TutorialTargetType.TransformWorld, TutorialText("QuestTutorialExtra_05"), new(200, 200), new(0, 20), StepEnd.Tap,
                onStart: () =>
                {
                    ReleaseJoystick();
                    camera.Zoom(0.75f, 0.75f);
                },
                onComplete: () =>
                {
                    drop.cantBeLooted = false;
                    camera.ResetZoom(0.5f);
                    OnItemLoot += OnItemLootTutorial;
                }),
        ], "FirstItemDropTutorial");
    }

    private void OnItemLootTutorial(ItemDropController item)
    {
        if (player.inventory.GetInventory().All(static i => i.isEquipped))
            return;
        OnItemLoot -= OnItemLootTutorial;
        Run(ExplainFirstFind());
    }

    /// <summary>The find may come flying in the middle of another lesson, which needs the touches for itself.</summary>
    private IEnumerator ExplainFirstFind()
    {
        const float pause = 0.6f;
        for (float free = 0; free < pause; free += Time.Step)
        {
            if (Tutorials.tutorialActive || Tutorials.overallRaycastBlocker.Active || !player.CanOperate)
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
                StepEnd.Deed, TextPlacement.Above,
                onStart: () =>
                {
                    ReleaseJoystick();
                    ShowFooter();
                    UI.OnFooterTabSelected += OnFooterTabSelected;
                },
                onComplete: () => BlockTouches(true))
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
            BlockTouches(false);
            return;
        }
        Tutorials.QueueTutorial(
        [
            new(null, TutorialTargetType.RectTransformSSCamera, TutorialText("QuestTutorialExtra_07"), default, default, StepEnd.TapOnTarget,
                onStart: () => BlockTouches(false), completeOnExternalAction: true)
            {
                targetTrackerForNullPrevention = () => UI.HeroTab.OrNull()?.inventoryOnUi.Find(static slot => slot.itemData?.isEquipped == false)?.Transform,
            },
        ], "InventoryTutorial");
    }

    /// <summary>The window of an item calls it when its own tutorial has led to the first wearing.</summary>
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

    // The first talent.

    /// <summary>After the third quest has brought the first mastery level.</summary>
    public void RunMasteryLevelUpSequence()
    {
        Tutorials.QueueTutorial(
        [
            new(player.Transform, TutorialTargetType.TransformWorld, TutorialText("MasteryTutorialExtra_01"), new(500, 750), new(0, 275), StepEnd.Tap,
                onStart: ReleaseJoystick),
            new(FooterButton(FooterController.Mastery), TutorialTargetType.RectTransformSSOverlay, TutorialText("MasteryTutorialExtra_02"), new(-5, 85),
                new(0, 30), StepEnd.Deed, TextPlacement.Above,
                onStart: () =>
                {
                    ReleaseJoystick();
                    ShowFooter();
                    UI.OnFooterTabSelected += OnFooterTabSelected;
                },
                onComplete: () => BlockTouches(true), fingerAlpha: 0)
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
            BlockTouches(false);
            return;
        }
        Tutorials.QueueTutorial(
        [
            new(null, TutorialTargetType.RectTransformSSCamera, TutorialText("MasteryTutorialExtra_03"), default, default, StepEnd.Tap,
                onStart: () => this.CallAfter(() => BlockTouches(false), 0.5f))
            {
                targetTrackerForNullPrevention = static () => UI.MasteryTab.OrNull()?.activeMasteryDetails.Transform,
            },
            new(null, TutorialTargetType.RectTransformSSCamera, TutorialText("MasteryTutorialExtra_04"), default, default, StepEnd.Deed,
                onStart: () => UI.MasteryTab!.OnTalentPopUp += OnTalentPopUp, onComplete: () => BlockTouches(true))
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
                onStart: () => BlockTouches(false))
            {
                // Above its slot it stands in one light with it.
                light = new(-235, -130, -235, Canvas.IsWide ? -130 : 0),
            },
            // The finger must reach the whole button: it is the only way on.
            new(tab.tooltip.upgradeRankButton.Transform, TutorialTargetType.RectTransformSSCamera, TutorialText("MasteryTutorialExtra_06"), new(20), default,
                StepEnd.Deed,
                onStart: () => ST.MasteryManager.OnActiveTalentsUpdate += OnActiveTalentsUpdate,
                onComplete: () => tab.ShowToolTip(false, false)),
        ], "MasteryTabTutorial2");
    }

    private void OnActiveTalentsUpdate()
    {
        // Talents are also rebuilt without the player's doing; that must not use up the only report.
        if (Tutorials.completeStepDelay)
            return;
        ST.MasteryManager.OnActiveTalentsUpdate -= OnActiveTalentsUpdate;
        Tutorials.OnExternalActionTriggered();
        Run(ShowOtherMasteries());
    }

    private IEnumerator ShowOtherMasteries()
    {
        yield return LeaveAloneWithPoints(0);
        if (!IsOnMasteryTab)
            yield break;
        var tab = UI.MasteryTab!;
        // He has found them by himself: no press on their tab would end the lesson.
        if (tab.currentView == MasteryTab.Views.AllMasteries)
        {
            Run(ShowWayOut());
            yield break;
        }
        Tutorials.QueueTutorial(
        [
            new(
                tab.allMasteriesTab.Transform, TutorialTargetType.RectTransformSSCamera,
                TutorialText("MasteryTutorialExtra_07"), default, default, StepEnd.Deed,
                onStart: () => tab.OnTabChange += OnAllMasteriesTabChange, onComplete: () => tab.ShowToolTip(false, false)),
        ], "MasteryTabTutorial4");
    }

    private void OnAllMasteriesTabChange()
    {
        UI.MasteryTab!.OnTabChange -= OnAllMasteriesTabChange;
        Tutorials.OnExternalActionTriggered();
        Run(ShowWayOut());
    }

    /// <summary>Only whoever has not found it by himself.</summary>
    private IEnumerator ShowWayOut()
    {
        yield return LeaveAloneWithPoints(WayOutDelay);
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

    /// <summary>Until he has spent all that he can, has looked at no talent for a while, or is gone.</summary>
    private static IEnumerator LeaveAloneWithPoints(float atLeast)
    {
        for (float idle = 0; IsOnMasteryTab; idle += Time.Step)
        {
            var tab = UI.MasteryTab!;
            if (tab.tooltip.Object.Active)
                idle = 0;
            else if (idle >= (tab.CanSpendPoints ? Undecided : atLeast))
                yield break;
            yield return null;
        }
    }
}
