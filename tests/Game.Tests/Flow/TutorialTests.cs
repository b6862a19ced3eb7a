using System.Numerics;

namespace Game.Tests;

/// <summary>Tutorials with real touches on their real sheet.</summary>
public class TutorialTests
{
    private readonly PlayerController hero = Playing.StartFight();
    private readonly Button target = SceneObject.Create("Target", ST.UIManager.OverlayCanvasRect, typeof(RectTransform)).Add<Button>();
    private readonly List<string> told = [];
    private int pressed;

    public TutorialTests()
    {
        ST.UIManager.loading.Object.Active = false;
        ST.SaveManager.playerProgressData.tutorialProgressData.Clear();
        target.Object.Add<TouchArea>();
        target.Rect.AnchoredPosition = new(100, 200);
        target.Rect.Size = new(200, 100);
        target.Click.Add(() => pressed++);
        ST.TutorialManager.OnTutorialComplete += told.Add;
        GameLoop.Step(0);
    }

    private static TutorialManager Tutorials => ST.TutorialManager;

    private TutorialData Step(string name, bool outside = false, bool focus = false, bool block = false, bool external = false, float delay = 0) => new(
        target.Transform, TutorialTargetType.RectTransformSSOverlay, name, new(40, 20), default, outside, focus, block,
        onStart: () => told.Add("+" + name), onComplete: () => told.Add("-" + name), delayBeforeNextStep: delay, completeOnExternalAction: external);

    private void TapTarget() => TestInput.Click(target.Rect.ToScreen(default));

    private static void TapBeside() => TestInput.Click(new Vector2(60, 60));

    [Fact]
    public void Steps_end_on_their_taps_and_the_next_sequence_waits_for_the_fade()
    {
        Tutorials.QueueTutorial([Step("a", outside: true, block: true), Step("b", focus: true)], "First");
        Tutorials.QueueTutorial([Step("c", outside: true)], "Second");
        Assert.True(hero.disabledByTutorial);
        Assert.Equal(new Vector2(240, 120), Tutorials.focusArea.Size);
        Assert.True(Vector2.Distance(Tutorials.focusArea.ToScreen(default), target.Rect.ToScreen(default)) < 0.1f);

        // Too early, and then where nothing listens.
        TapBeside();
        TestInput.Wait(0.6);
        TapTarget();
        Assert.Equal(["+a"], told);
        TapBeside();
        Assert.Equal(["+a", "-a", "+b"], told);

        TestInput.Wait(0.6);
        TapBeside();
        Assert.Equal(0, pressed);
        TapTarget();
        Assert.Equal(1, pressed);
        Assert.Equal(["+a", "-a", "+b", "-b"], told);
        Assert.False(Tutorials.IsTutorialCompleted("First"));

        TestInput.Wait(0.45);
        Assert.Equal(["+a", "-a", "+b", "-b", "First", "+c"], told);
        Assert.True(Tutorials.IsTutorialCompleted("First"));
        TestInput.Wait(0.6);
        TapBeside();
        TestInput.Wait(0.5);
        Assert.False(Tutorials.tutorialActive || Tutorials.tutorialWindow.Active || hero.disabledByTutorial);
    }

    [Fact]
    public void The_paper_has_its_size_and_place_from_the_first_picture_on()
    {
        target.Rect.AnchoredPosition = new(500, 200);
        Tutorials.QueueTutorial([Step("Words that are wider than nothing.")], "First");
        var (size, place) = (Tutorials.note.Size, Tutorials.note.AnchoredPosition);
        TestInput.Wait(0.1);
        Assert.Equal((Tutorials.note.Size, Tutorials.note.AnchoredPosition), (size, place));
    }

    [Fact]
    public void A_click_on_the_button_that_a_lesson_shows_counts_at_once()
    {
        TutorialData Words(string name, Transform of) => new(
            of, TutorialTargetType.RectTransformSSOverlay, name, default, default, StepEnd.Tap, onStart: () => told.Add("+" + name));
        var other = SceneObject.Create("Other", ST.UIManager.OverlayCanvasRect, typeof(RectTransform)).Transform;
        Tutorials.QueueTutorial([Words("a", target.Transform), Words("more of it", target.Transform), Words("b", other)], "First");
        TapTarget();
        Assert.Equal(0, pressed);
        TestInput.Wait(0.6);
        TapTarget();
        Assert.Equal(1, pressed);
        TestInput.Wait(0.5);
        Assert.Equal(["+a", "First", "+b"], told);

        // The deed that the next step would wait for.
        Tutorials.ForceFinishActiveTutorialSequence();
        TestInput.Wait(0.5);
        target.Click.Add(Tutorials.OnExternalActionTriggered);
        Tutorials.QueueTutorial([Words("c", other), Step("d", external: true)], "Second");
        ((RectTransform)other).Size = Screen.Size;
        TestInput.Wait(0.6);
        TapTarget();
        Assert.Equal(2, pressed);
        Assert.Equal(["+c", "+d", "-d"], told.TakeLast(3));
    }

    [Fact]
    public void A_reported_action_ends_a_step_after_its_delay_and_a_forced_end_leaves_nothing_out()
    {
        Tutorials.QueueTutorial([Step("a", external: true, delay: 1), Step("b"), Step("c")], "First");
        Tutorials.OnExternalActionTriggered();
        TestInput.Wait(0.6);
        Assert.Equal(["+a"], told);
        Tutorials.OnExternalActionTriggered();
        TestInput.Wait(0.5);
        Tutorials.OnExternalActionTriggered();
        Assert.Equal(["+a"], told);
        TestInput.Wait(0.6);
        Assert.Equal(["+a", "-a", "+b"], told);

        Tutorials.ForceFinishActiveTutorialSequence();
        TestInput.Wait(0.5);
        Assert.Equal(["+a", "-a", "+b", "-b", "-c", "First"], told);
        Assert.False(Tutorials.tutorialActive);
    }

    [Theory]
    [InlineData(1), InlineData(2.5f), InlineData(4)]
    public void Words_about_something_behind_the_hero_leave_him_in_sight(float distance)
    {
        Screen.Resize(1366, 768);
        TestInput.Wait(0.1);
        var camera = ST.CameraManager.mainCamera;
        var eye = new Vector3(0, 20, -14);
        camera.Transform.SetPose(hero.Transform.Position + eye, Rotations.Look(-eye));
        var place = SceneObject.Create("Behind", null).Transform;
        place.Position = hero.Transform.Position + distance * Vector3.UnitZ;
        Tutorials.QueueTutorial([new(place, TutorialTargetType.TransformWorld, "It's hiding something!", new(200, 200), new(0, 20), StepEnd.Tap)], "Behind");
        TestInput.Wait(0.1);

        foreach (float height in (float[])[0, 1, 1.8f])
        {
            var point = camera.ToScreen(hero.Transform.Position + height * Vector3.UnitY);
            Assert.False(Tutorials.note.ContainsScreenPoint(new(point.X, point.Y)));
        }
        Screen.Resize(1080, 1920);
    }

    [Fact]
    public void Walking_on_answers_like_a_tap_once_the_words_are_written()
    {
        Tutorials.QueueTutorial([Step("a", outside: true, block: true), Step("b", outside: true), Step("c", external: true)], "First");
        TestInput.HoldStick(new(0, 1));
        TestInput.Wait(1.4);
        Assert.Equal(["+a"], told);
        TestInput.Wait(2);
        Assert.Equal(["+a", "-a", "+b"], told);
        TestInput.HoldStick(default);
        TestInput.Wait(0.1);
        TestInput.HoldStick(new(1, 0));
        TestInput.Wait(3);
        TestInput.HoldStick(default);
        TestInput.Wait(0.1);
        TestInput.HoldStick(new(0, 1));
        TestInput.Wait(0.1);
        TestInput.HoldStick(default);
        Assert.Equal(["+a", "-a", "+b", "-b", "+c"], told);
    }

    public enum Trouble { None, Gone, Hidden, Covered, Grey, NeverMade }

    public static TheoryData<Trouble, bool, bool> AllTroubles()
    {
        var all = new TheoryData<Trouble, bool, bool>();
        foreach (var trouble in Enum.GetValues<Trouble>())
            foreach (bool isWaiting in new[] { false, true })
                foreach (bool isTimeStopped in new[] { false, true })
                    all.Add(trouble, isWaiting, isTimeStopped);
        return all;
    }

    /// <summary>Whatever happens to a lesson's page, before or while it runs: soon the game can be touched again.</summary>
    [Theory]
    [MemberData(nameof(AllTroubles))]
    public void No_order_of_events_locks_the_game(Trouble trouble, bool isWaiting, bool isTimeStopped)
    {
        var hud = SceneObject.Create("Hud", ST.UIManager.OverlayCanvasRect, typeof(RectTransform)).Add<Button>();
        hud.Object.Add<TouchArea>();
        hud.Rect.Size = new(200, 100);
        hud.Rect.AnchoredPosition = new(0, -300);
        int touched = 0;
        hud.Click.Add(() => touched++);
        if (isWaiting)
            Tutorials.QueueTutorial([Step("before", external: true)], "Before");
        // The worst of steps: only a touch of its target ends it, its start fails, and it leaves all touches blocked.
        Tutorials.QueueTutorial(
        [
            new(trouble == Trouble.NeverMade ? null : target.Transform, TutorialTargetType.RectTransformSSOverlay, "", default, default, StepEnd.Deed,
                onStart: static () => throw new InvalidOperationException("No such page."),
                onComplete: static () => Tutorials.overallRaycastBlocker.Active = true)
            {
                targetTrackerForNullPrevention = trouble == Trouble.NeverMade ? static () => null : null,
            },
        ], "Lesson");
        if (trouble == Trouble.Gone)
            target.Object.DestroyNow();
        else if (trouble == Trouble.Hidden)
            target.Object.Active = false;
        else if (trouble == Trouble.Grey)
            target.Interactable = false;
        else if (trouble == Trouble.Covered)
        {
            var window = SceneObject.Create("Window", ST.UIManager.OverlayCanvasRect, typeof(RectTransform)).Add<TouchArea>();
            ((RectTransform)window.Transform).Size = target.Rect.Size;
            ((RectTransform)window.Transform).AnchoredPosition = target.Rect.AnchoredPosition;
        }
        if (isTimeStopped)
        {
            Time.Stopped.Set(this, true);
            TestInput.Wait(0.1);
            TestInput.Click(hud.Object);
            Assert.Equal(1, touched);
            Time.Stopped.Set(this, false);
            TestInput.Wait(0.1);
        }
        // Who can do what is asked for may want to go on without it.
        int steps = (trouble == Trouble.None ? 1 : 0) + (isWaiting && trouble is Trouble.None or Trouble.NeverMade ? 1 : 0);
        for (; steps > 0; steps--)
        {
            TestInput.Tap(Key.Escape);
            TestInput.Wait(0.5);
        }
        TestInput.Wait(trouble == Trouble.None ? 0.1 : 5.5);
        touched = 0;
        TestInput.Click(hud.Object);
        Assert.Equal(1, touched);
        Assert.False(hero.disabledByTutorial);
    }

    [Fact]
    public void Enter_does_what_each_step_asks_for()
    {
        target.Click.Add(Tutorials.OnExternalActionTriggered);
        Tutorials.QueueTutorial([Step("read", outside: true, block: true), Step("touch", focus: true), Step("do", external: true)], "Lesson");
        foreach (var (step, presses) in new[] { ("read", 0), ("touch", 1), ("do", 2) })
        {
            TestInput.Wait(0.6);
            TestInput.Tap(Key.Enter);
            Assert.Equal("-" + step, told.FindLast(static word => word[0] == '-'));
            Assert.Equal(presses, pressed);
        }
        TestInput.Wait(0.6);
        Assert.False(hero.disabledByTutorial);
    }

    [Fact]
    public void Things_of_the_world_follow_tutorials_quests_and_sessions()
    {
        var gate = SceneObject.Create("Gate");
        var fence = SceneObject.Create("Fence");
        var sign = SceneObject.Create("Sign");
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(5);
        var things = SceneObject.Create("Things").Add<TutorialObjectController>();
        things.tutorialRelatedObjects =
        [
            new()
            {
                tutorialObjectSets =
                [
                    new() { tutorialKey = "First", sceneObject = gate, positionOnComplete = new() { enabled = true, vector = new(0, 3, 0), duration = 0.5f } },
                    new() { questId = 5, sceneObject = fence, destroyOnComplete = true },
                    new() { questId = 6, sceneObject = sign, destroyOnComplete = true },
                ],
            },
        ];
        TestInput.Wait(0.1);
        Assert.False(fence.Alive());
        Assert.True(sign.Alive());
        Assert.Equal(0, gate.Transform.Position.Y);
        Tutorials.QueueTutorial([Step("a")], "First");
        Tutorials.ForceFinishActiveTutorialSequence();
        TestInput.Wait(1);
        Assert.Equal(3, gate.Transform.Position.Y, 3);
    }

    [Fact]
    public void Who_left_in_the_middle_finds_the_dummies_that_his_quest_still_needs()
    {
        SceneObject.Create("Worlds").Add<WorldManager>().world = SceneObject.Create("World").Transform;
        ST.EnemyManager.LoadEnemyPrefabList([EnemyType.PracticeDummy]).Forget();
        TestInput.Wait(0.5);
        var progress = ST.SaveManager.playerProgressData;
        foreach (string key in new[] { "OnBoardingTutorial", "OnBoardingQuestTutorial" })
            progress.tutorialProgressData[key] = true;
        progress.questSaveData.completedQuestIds.Clear();
        progress.questSaveData.activeQuests = [new() { id = 0, state = QuestState.InProgress, objectives = [new() { targetAmount = 3, activeAmount = 1 }] }];
        hero.targeter = hero.Object.Add<Targeter>();
        ST.GameplayManager.CheckForOnBoardingTutorial();
        Assert.Equal([9, 12.5f], ST.EnemyManager.activeEnemies.Select(e => e.Transform.Position.Z));
        Assert.False(Tutorials.tutorialActive);
        // How to fight he has not been told yet.
        hero.Transform.Position = new(2.9f, 0.2f, 7);
        TestInput.Wait(3);
        Assert.Equal("OnTargetAcquiredTutorial", Tutorials.activeTutorialKey);
    }

    [Theory]
    [InlineData(1, "ItemLootedTutorial InventoryTutorial")]
    [InlineData(2, "MasteryLevelUpTutorial MasteryTabTutorial ItemLootedTutorial UpgradeItem")]
    public void Who_left_over_an_open_page_is_led_there_again(int lastQuest, string over)
    {
        var progress = ST.SaveManager.playerProgressData;
        foreach (string key in $"OnBoardingTutorial OnBoardingQuestTutorial {over}".Split(' '))
            progress.tutorialProgressData[key] = true;
        progress.questSaveData.completedQuestIds = [.. Enumerable.Range(0, lastQuest + 1)];
        hero.inventory.AddItemToInventory(41, ItemRank.Rare, 5, ItemRefinementQuality.Normal, alsoEquip: false);
        ST.GameplayManager.CheckForOnBoardingTutorial();
        TestInput.Wait(1);
        Assert.Equal(over.Split(' ')[0], Tutorials.activeTutorialKey);
    }
}
