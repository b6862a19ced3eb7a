using System.Numerics;

namespace Game.Tests;

/// <summary>Tests tutorials with simulated clicks.</summary>
public class TutorialTests
{
    private readonly PlayerController hero = TestGame.StartWithHero();
    private readonly Button target = SceneObject.Create("Target", ST.UIManager.OverlayCanvasRect, typeof(RectTransform)).Add<Button>();
    private readonly List<string> events = [];
    private int presses;

    public TutorialTests()
    {
        ST.SaveManager.playerProgressData.tutorialProgressData.Clear();
        target.Object.Add<TouchArea>();
        target.Rect.AnchoredPosition = new(100, 200);
        target.Rect.Size = new(200, 100);
        target.Click.Add(() => presses++);
        ST.TutorialManager.OnTutorialComplete += events.Add;
        GameLoop.Step(0);
    }

    private static TutorialManager Tutorials => ST.TutorialManager;

    private TutorialData Step(string name, bool outside = false, bool focus = false, bool block = false, bool external = false, float delay = 0) => new(
        target.Transform, TutorialTargetType.RectTransformSSOverlay, name, new(40, 20), default, outside, focus, block,
        onStart: () => events.Add("+" + name), onComplete: () => events.Add("-" + name), delayBeforeNextStep: delay, completeOnExternalAction: external);

    private void ClickTarget() => TestInput.Click(target.Rect.ToScreen(default));

    private static void ClickOutside() => TestInput.Click(new Vector2(60, 60));

    [Fact]
    public void Steps_end_on_clicks_and_the_next_tutorial_waits_for_the_fade_out()
    {
        Tutorials.QueueTutorial([Step("a", outside: true, block: true), Step("b", focus: true)], "First");
        Tutorials.QueueTutorial([Step("c", outside: true)], "Second");
        Assert.True(hero.disabledByTutorial);
        Assert.Equal(new Vector2(240, 120), Tutorials.focusArea.Size);
        Assert.True(Vector2.Distance(Tutorials.focusArea.ToScreen(default), target.Rect.ToScreen(default)) < 0.1f);

        // The first click comes too early. The second one hits the target, which is blocked.
        ClickOutside();
        Assert.False(Tutorials.continueSign.Active);
        TestInput.Wait(0.6);
        Assert.True(Tutorials.continueSign.Active);
        ClickTarget();
        Assert.Equal(["+a"], events);
        ClickOutside();
        Assert.Equal(["+a", "-a", "+b"], events);

        TestInput.Wait(0.6);
        ClickOutside();
        Assert.Equal(0, presses);
        ClickTarget();
        Assert.Equal(1, presses);
        Assert.Equal(["+a", "-a", "+b", "-b"], events);
        Assert.False(Tutorials.IsTutorialCompleted("First"));

        TestInput.Wait(0.45);
        Assert.Equal(["+a", "-a", "+b", "-b", "First", "+c"], events);
        Assert.True(Tutorials.IsTutorialCompleted("First"));
        TestInput.Wait(0.6);
        ClickOutside();
        TestInput.Wait(0.5);
        Assert.False(Tutorials.tutorialActive || Tutorials.tutorialWindow.Active || hero.disabledByTutorial);
    }

    /// <summary>In slow frames, a whole click can be in one frame.</summary>
    [Fact]
    public void Short_click_on_the_target_ends_the_step()
    {
        Tutorials.QueueTutorial([Step("a", focus: true)], "First");
        TestInput.Wait(0.6);
        var position = target.Rect.ToScreen(default);
        TestInput.Press(position);
        TestInput.Release(position);
        TestInput.Step();
        Assert.Equal(1, presses);
        Assert.Equal(["+a", "-a"], events);
    }

    [Fact]
    public void Note_has_its_final_size_and_position_from_the_first_frame()
    {
        target.Rect.AnchoredPosition = new(500, 200);
        Tutorials.QueueTutorial([Step("A text that needs more space than an empty note.")], "First");
        var (size, position) = (Tutorials.note.Size, Tutorials.note.AnchoredPosition);
        TestInput.Wait(0.1);
        Assert.Equal((Tutorials.note.Size, Tutorials.note.AnchoredPosition), (size, position));
    }

    [Theory]
    [InlineData(-1, 0)]
    [InlineData(1, 0)]
    [InlineData(0, -1)]
    [InlineData(0, 1)]
    public void Note_about_an_object_at_the_edge_stays_within_the_screen(int right, int up)
    {
        target.Rect.AnchoredPosition = new Vector2(right, up) * ST.UIManager.GetSize() / 2;
        Tutorials.QueueTutorial(
            [Step("A text that needs more space than there is between a button and the edge of the screen.", outside: true, block: true)], "First");
        foreach (var part in (ReadOnlySpan<Transform>)[Tutorials.note, Tutorials.continueSign.Transform])
        {
            var area = ((RectTransform)part).ScreenArea;
            Assert.True(area is { X: >= 0, Y: >= 0 } && area.Max.X <= Screen.Width && area.Max.Y <= Screen.Height, $"{part.Object.Name}: {area}");
        }
    }

    [Fact]
    public void Clicking_the_explained_button_ends_all_steps_about_it()
    {
        TutorialData Explain(string name, Transform explained) => new(
            explained, TutorialTargetType.RectTransformSSOverlay, name, default, default, StepEnd.Tap, onStart: () => events.Add("+" + name));
        var other = SceneObject.Create("Other", ST.UIManager.OverlayCanvasRect, typeof(RectTransform)).Transform;
        Tutorials.QueueTutorial([Explain("a", target.Transform), Explain("more of it", target.Transform), Explain("b", other)], "First");
        ClickTarget();
        Assert.Equal(0, presses);
        TestInput.Wait(0.6);
        ClickTarget();
        Assert.Equal(1, presses);
        TestInput.Wait(0.5);
        Assert.Equal(["+a", "First", "+b"], events);

        // This time, the click also performs the action that the next step waits for.
        Tutorials.ForceFinishActiveTutorialSequence();
        TestInput.Wait(0.5);
        target.Click.Add(Tutorials.OnExternalActionTriggered);
        Tutorials.QueueTutorial([Explain("c", other), Step("d", external: true)], "Second");
        ((RectTransform)other).Size = Screen.Size;
        TestInput.Wait(0.6);
        ClickTarget();
        Assert.Equal(2, presses);
        Assert.Equal(["+c", "+d", "-d"], events.TakeLast(3));
    }

    [Fact]
    public void Reported_action_ends_a_step_and_a_forced_end_completes_all_steps()
    {
        Tutorials.QueueTutorial([Step("a", external: true, delay: 1), Step("b"), Step("c")], "First");
        Tutorials.OnExternalActionTriggered();
        TestInput.Wait(0.6);
        Assert.Equal(["+a"], events);
        Tutorials.OnExternalActionTriggered();
        TestInput.Wait(0.5);
        Tutorials.OnExternalActionTriggered();
        Assert.Equal(["+a"], events);
        TestInput.Wait(0.6);
        Assert.Equal(["+a", "-a", "+b"], events);

        Tutorials.ForceFinishActiveTutorialSequence();
        TestInput.Wait(0.5);
        Assert.Equal(["+a", "-a", "+b", "-b", "-c", "First"], events);
        Assert.False(Tutorials.tutorialActive);
    }

    [Theory]
    [InlineData(1), InlineData(2.5f), InlineData(4)]
    public void Note_about_an_object_behind_the_hero_does_not_cover_him(float distance)
    {
        Screen.Resize(1366, 768);
        TestInput.Wait(0.1);
        var camera = ST.CameraManager.mainCamera;
        var cameraOffset = new Vector3(0, 20, -14);
        camera.Transform.SetPose(hero.Transform.Position + cameraOffset, Rotations.Look(-cameraOffset));
        var behind = SceneObject.Create("Behind", null).Transform;
        behind.Position = hero.Transform.Position + distance * Vector3.UnitZ;
        Tutorials.QueueTutorial([new(behind, TutorialTargetType.TransformWorld, "It's hiding something!", new(200, 200), new(0, 20), StepEnd.Tap)], "Behind");
        TestInput.Wait(0.1);

        foreach (float height in (float[])[0, 1, 1.8f])
        {
            var point = camera.ToScreen(hero.Transform.Position + height * Vector3.UnitY);
            Assert.False(Tutorials.note.ContainsScreenPoint(new(point.X, point.Y)));
        }
        Screen.Resize(1080, 1920);
    }

    [Fact]
    public void Walking_ends_a_step_like_a_click_once_its_text_is_complete()
    {
        Tutorials.QueueTutorial([Step("a", outside: true, block: true), Step("b", outside: true), Step("c", external: true)], "First");
        TestInput.HoldStick(new(0, 1));
        TestInput.Wait(1.4);
        Assert.Equal(["+a"], events);
        TestInput.Wait(2);
        Assert.Equal(["+a", "-a", "+b"], events);
        TestInput.HoldStick(default);
        TestInput.Wait(0.1);
        TestInput.HoldStick(new(1, 0));
        TestInput.Wait(3);
        TestInput.HoldStick(default);
        TestInput.Wait(0.1);
        TestInput.HoldStick(new(0, 1));
        TestInput.Wait(0.1);
        TestInput.HoldStick(default);
        Assert.Equal(["+a", "-a", "+b", "-b", "+c"], events);
    }

    public enum Problem { None, Destroyed, Hidden, Covered, Disabled, NeverCreated }

    public static TheoryData<Problem, bool, bool> AllProblems()
    {
        var all = new TheoryData<Problem, bool, bool>();
        foreach (var problem in Enum.GetValues<Problem>())
            foreach (bool isWaiting in new[] { false, true })
                foreach (bool isTimeStopped in new[] { false, true })
                    all.Add(problem, isWaiting, isTimeStopped);
        return all;
    }

    /// <summary>Whatever happens to the target of a tutorial, the player must soon be able to click the rest of the UI again.</summary>
    [Theory]
    [MemberData(nameof(AllProblems))]
    public void Tutorials_never_block_the_game_for_long(Problem problem, bool isWaiting, bool isTimeStopped)
    {
        var hud = SceneObject.Create("Hud", ST.UIManager.OverlayCanvasRect, typeof(RectTransform)).Add<Button>();
        hud.Object.Add<TouchArea>();
        hud.Rect.Size = new(200, 100);
        hud.Rect.AnchoredPosition = new(0, -300);
        int clicks = 0;
        hud.Click.Add(() => clicks++);
        if (isWaiting)
            Tutorials.QueueTutorial([Step("before", external: true)], "Before");
        // The worst possible step: only a click on its target ends it, its start callback throws, and its end callback leaves all clicks blocked.
        Tutorials.QueueTutorial(
        [
            new(problem == Problem.NeverCreated ? null : target.Transform, TutorialTargetType.RectTransformSSOverlay, "", default, default, StepEnd.Action,
                onStart: static () => throw new InvalidOperationException("This page doesn't exist."),
                onComplete: static () => Tutorials.overallRaycastBlocker.Active = true)
            {
                targetTrackerForNullPrevention = problem == Problem.NeverCreated ? static () => null : null,
            },
        ], "Tested");
        if (problem == Problem.Destroyed)
            target.Object.DestroyNow();
        else if (problem == Problem.Hidden)
            target.Object.Active = false;
        else if (problem == Problem.Disabled)
            target.Interactable = false;
        else if (problem == Problem.Covered)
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
            Assert.Equal(1, clicks);
            Time.Stopped.Set(this, false);
            TestInput.Wait(0.1);
        }
        // These steps don't end by themselves, but the player can skip them with Escape.
        int steps = (problem == Problem.None ? 1 : 0) + (isWaiting && problem is Problem.None or Problem.NeverCreated ? 1 : 0);
        for (; steps > 0; steps--)
        {
            TestInput.Tap(Key.Escape);
            TestInput.Wait(0.5);
        }
        TestInput.Wait(problem == Problem.None ? 0.1 : 5.5);
        clicks = 0;
        TestInput.Click(hud.Object);
        Assert.Equal(1, clicks);
        Assert.False(hero.disabledByTutorial);
    }

    [Fact]
    public void Enter_key_completes_every_kind_of_step()
    {
        target.Click.Add(Tutorials.OnExternalActionTriggered);
        Tutorials.QueueTutorial([Step("read", outside: true, block: true), Step("touch", focus: true), Step("do", external: true)], "Tested");
        foreach (var (step, expectedPresses) in new[] { ("read", 0), ("touch", 1), ("do", 2) })
        {
            TestInput.Wait(0.6);
            TestInput.Tap(Key.Enter);
            Assert.Equal("-" + step, events.FindLast(static entry => entry[0] == '-'));
            Assert.Equal(expectedPresses, presses);
        }
        TestInput.Wait(0.6);
        Assert.False(hero.disabledByTutorial);
    }

    [Fact]
    public void World_objects_change_when_tutorials_or_quests_are_completed()
    {
        var gate = SceneObject.Create("Gate");
        var fence = SceneObject.Create("Fence");
        var sign = SceneObject.Create("Sign");
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(5);
        var controller = SceneObject.Create("Things").Add<TutorialObjectController>();
        controller.tutorialRelatedObjects =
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
    public void Training_dummies_for_an_unfinished_quest_reappear_after_a_restart()
    {
        TestGame.AddWorld();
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
        // The tutorial about fighting hasn't been shown yet.
        hero.Transform.Position = new(2.9f, 0.2f, 7);
        TestInput.Wait(3);
        Assert.Equal("OnTargetAcquiredTutorial", Tutorials.activeTutorialKey);
    }

    [Theory]
    [InlineData(1, "ItemLootedTutorial InventoryTutorial")]
    [InlineData(2, "MasteryLevelUpTutorial MasteryTabTutorial ItemLootedTutorial UpgradeItem")]
    public void Tutorial_is_repeated_if_the_game_was_closed_while_its_page_was_open(int lastQuest, string completedTutorials)
    {
        var progress = ST.SaveManager.playerProgressData;
        foreach (string key in $"OnBoardingTutorial OnBoardingQuestTutorial {completedTutorials}".Split(' '))
            progress.tutorialProgressData[key] = true;
        progress.questSaveData.completedQuestIds = [.. Enumerable.Range(0, lastQuest + 1)];
        hero.inventory.AddItemToInventory(41, ItemRank.Rare, 5, ItemRefinementQuality.Normal, alsoEquip: false);
        ST.GameplayManager.CheckForOnBoardingTutorial();
        TestInput.Wait(1);
        Assert.Equal(completedTutorials.Split(' ')[0], Tutorials.activeTutorialKey);
    }

    [Fact]
    public void First_item_is_explained_after_the_fight()
    {
        var progress = ST.SaveManager.playerProgressData;
        progress.tutorialProgressData["OnBoardingTutorial"] = true;
        progress.questSaveData.completedQuestIds = [0, 1];
        hero.inventory.AddItemToInventory(41, ItemRank.Rare, 5, ItemRefinementQuality.Normal, alsoEquip: false);
        hero.targeter = hero.Object.Add<Targeter>();
        var enemy = TestGame.AddEnemy(hero.Transform.Position + Vector3.UnitX);
        hero.targeter.activeTargets.Add(enemy);
        ST.GameplayManager.CheckForOnBoardingTutorial();
        TestInput.Wait(1);
        Assert.False(Tutorials.tutorialActive);
        enemy.Object.Destroy();
        TestInput.Wait(1);
        Assert.Equal("ItemLootedTutorial", Tutorials.activeTutorialKey);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Arrows_reappear_if_the_player_skips_the_tutorial_about_the_first_item(bool isEquipped)
    {
        ST.QuestManager.arrowTrackTempDisabled = true;
        if (isEquipped)
            ST.GameplayManager.RunTutorialAfterFirstItemEquip();
        else
            ST.GameplayManager.RunItemLootedTutorialSequence();
        TestInput.Wait(0.6);
        TestInput.Tap(Key.Escape);
        Assert.False(ST.QuestManager.arrowTrackTempDisabled);
    }
}
