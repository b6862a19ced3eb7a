namespace Game.Tests;

/// <summary>The tab of masteries, by real touches.</summary>
public class MasteryTabTests
{
    private const WeaponMasteryType Bow = WeaponMasteryType.Bow;

    private readonly MasteryManager masteries;
    private readonly PlayerController hero;
    private readonly MasteryTab tab;

    public MasteryTabTests()
    {
        var hub = Playing.Start();
        hub.playerLevelController.playerLevel = 40;
        hero = Playing.AddHero(hub);
        masteries = ST.MasteryManager;
        masteries.activeMasteryCache = Bow;
        masteries.GetMastery(Bow).level = 40;
        ST.UIManager.loading.Object.Active = false;
        tab = Templates.Get("MasteryTab")!.Instantiate(ST.UIManager.MainCanvasRect).Get<MasteryTab>()!;
        ST.UIManager.MasteryTab = tab;
        TestInput.Wait(0.5);
    }

    [Fact]
    public void A_talent_is_filled_opens_the_next_and_works_at_once()
    {
        Assert.Equal(TalentSlotController.State.UpgradeableButNotPointsGiven, Slot(28).state);
        Assert.Equal(TalentSlotController.State.Default, Slot(31).state);
        Touch(28);
        TestInput.Click("UpgradeRankButton");
        Assert.Equal((1, "Rank 1 / 5"), (masteries.GetMasteryTalentPoint(Bow, 28), tab.tooltip.rank.Text));
        Assert.True(hero.talents.IsTalentExists(28));
        TestInput.Click("UpgradeToMaxButton");
        Assert.Equal((5, TalentSlotController.State.FullyUpgraded, false),
            (masteries.GetMasteryTalentPoint(Bow, 28), Slot(28).state, tab.tooltip.upgradeRankButton.Interactable));
        Assert.Equal(TalentSlotController.State.UpgradeableButNotPointsGiven, Slot(31).state);
        // A second touch closes it.
        Touch(28);
        Assert.False(tab.tooltip.Object.Active);
    }

    [Fact]
    public void A_new_level_opens_the_next_point_of_the_talent_that_is_shown()
    {
        masteries.GetMastery(Bow).level = 1;
        tab.UpdateContents();
        Touch(28);
        TestInput.Click("UpgradeRankButton");
        Assert.False(tab.tooltip.upgradeRankButton.Interactable);
        masteries.AddMasteryXp(masteries.GetMasteryNextLevelXp());
        Assert.True(tab.tooltip.upgradeRankButton.Interactable);
    }

    [Fact]
    public void Who_learns_his_first_talent_can_spend_all_points_before_the_next_lesson()
    {
        masteries.GetMastery(Bow).level = 3;
        tab.UpdateContents();
        ST.GameplayManager.StartMasteryTabTutorial();
        ClickInLesson(tab.activeMasteryDetails.Transform);
        ClickInLesson(tab.GetFirstAvailableTalentSlot()!);
        // The lesson still tells what the talent does.
        ClickInLesson(tab.tooltip.upgradeRankButton.Transform);
        Assert.Equal(2, masteries.GetMasteryAvailablePoints(Bow));

        TestInput.Wait(3);
        Touch(28);
        TestInput.Click("UpgradeRankButton");
        TestInput.Click("UpgradeRankButton");
        Assert.Equal((0, false), (masteries.GetMasteryAvailablePoints(Bow), ST.TutorialManager.tutorialActive));
        Touch(28);
        TestInput.Wait(0.1);
        Assert.Equal("MasteryTabTutorial4", ST.TutorialManager.activeTutorialKey);

        static void ClickInLesson(Transform target)
        {
            TestInput.Wait(1);
            var rect = (RectTransform)target;
            TestInput.Click(rect.ToScreen(rect.Area.Center));
        }
    }

    [Fact]
    public void Taking_back_much_is_asked_about()
    {
        foreach (var (id, points) in new[] { (28, 5), (31, 5), (29, 5) })
            masteries.GetTalentPoints()[id] = points;
        tab.UpdateContents();
        Touch(29);
        // Ten points stay below the first row: nothing else falls.
        TestInput.Click("RemovePointButton");
        Assert.Equal(14, masteries.GetMasteryPointsSpent(Bow));

        masteries.GetTalentPoints()[34] = 6;
        Touch(28);
        TestInput.Click("RemovePointButton");
        TestInput.Wait(0.8);
        Assert.Equal(20, masteries.GetMasteryPointsSpent(Bow));
        TestInput.Click("ButtonContainer/StandardButton");
        TestInput.Wait(0.6);
        Assert.Equal(20, masteries.GetMasteryPointsSpent(Bow));
    }

    [Fact]
    public void In_a_wide_window_the_tooltip_stands_whole_beside_the_tree()
    {
        Screen.Resize(1366, 768);
        TestInput.Wait(0.1);
        Touch(28);
        TestInput.Wait(0.5);
        Rect tooltip = tab.tooltip.rect.ScreenArea, tree = tab._scrollRect.Viewport.ScreenArea;
        Screen.Resize(1080, 1920);
        Assert.True(tooltip.Min is { X: >= 0, Y: >= 0 } && tooltip.Max.Y <= 768 && tooltip.Max.X <= tree.Min.X, $"{tooltip} {tree}");
    }

    [Fact]
    public void In_a_wide_window_all_masteries_are_seen_at_once()
    {
        TestInput.Click("AllMasteriesTab");
        Screen.Resize(1366, 768);
        TestInput.Wait(0.5);
        Rect cards = tab.masteryCardsContainer.ScreenArea, seen = tab.masteryCardsContainer.GetInParents<ScrollView>()!.Viewport.ScreenArea;
        Screen.Resize(1080, 1920);
        Assert.True(cards.Height <= seen.Height + 0.5f, $"{cards} {seen}");
    }

    [Fact]
    public void The_tooltip_goes_with_its_slot_and_hides_when_that_is_out_of_sight()
    {
        Touch(28);
        Assert.True(tab.tooltip.Object.Active);
        tab._scrollRect.VerticalPosition = 0;
        TestInput.Wait(0.1);
        Assert.Equal((false, true), (tab.tooltip.Object.Active, tab.shouldShowTooltip));
        tab._scrollRect.VerticalPosition = 1;
        TestInput.Wait(0.1);
        Assert.True(tab.tooltip.Object.Active);
    }

    [Fact]
    public void All_masteries_are_shown_and_known_ones_can_be_opened()
    {
        TestInput.Click("AllMasteriesTab");
        TestInput.Wait(0.4);
        Assert.True(tab.masteryCards[WeaponMasteryType.Scythe].undiscovered.Object.ActiveInHierarchy);
        TestInput.Click(tab.masteryCards[Bow].viewTalentsButton.Object);
        TestInput.Wait(0.6);
        var window = ST.UIManager.OverlayCanvasRect.Object.GetInChildren<TalentsPopUp>()!;
        TestInput.Click(window.talentSlots[1].button.Object);
        TestInput.Wait(0.4);
        Assert.Equal(("Flame Arrows", false), (window.tooltip.title.Text, window.tooltip.upgradeRankButton.Object.ActiveInHierarchy));
        window.Close();
        TestInput.Wait(0.4);
        Assert.False(window.Alive());
    }

    /// <summary>The lesson about the other masteries waits for a press on their tab, which does nothing where that is open already.</summary>
    [Fact]
    public void Who_finds_the_other_masteries_by_himself_is_not_held_there()
    {
        ST.GameplayManager.StartMasteryTabTutorial();
        var lessons = ST.TutorialManager;
        while (masteries.GetMasteryPointsSpent(Bow) == 0)
        {
            TestInput.Wait(1);
            TestInput.Click(lessons.focusArea.ToScreen(lessons.focusArea.Area.Center));
        }
        TestInput.Wait(1);
        TestInput.Click("AllMasteriesTab");
        TestInput.Wait(20);
        Assert.False(lessons.tutorialActive);
    }

    private TalentSlotController Slot(int talent) => tab.talentSlots.Find(slot => slot.bindedTalentId == talent)!;

    private void Touch(int talent)
    {
        TestInput.Click(Slot(talent).button.Object);
        TestInput.Wait(0.4);
    }
}
