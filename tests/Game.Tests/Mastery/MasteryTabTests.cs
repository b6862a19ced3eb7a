namespace Game.Tests;

/// <summary>Tests the mastery tab with real clicks.</summary>
public class MasteryTabTests
{
    private const WeaponMasteryType Bow = WeaponMasteryType.Bow;

    private readonly MasteryManager masteries;
    private readonly PlayerController hero;
    private readonly MasteryTab tab;

    public MasteryTabTests()
    {
        var hub = TestGame.Start();
        hub.playerLevelController.playerLevel = 40;
        hero = TestGame.AddHero(hub);
        masteries = ST.MasteryManager;
        masteries.activeMasteryCache = Bow;
        masteries.GetMastery(Bow).level = 40;
        tab = Templates.Get("MasteryTab")!.Instantiate(ST.UIManager.MainCanvasRect).Get<MasteryTab>()!;
        ST.UIManager.MasteryTab = tab;
        TestInput.Wait(0.5);
    }

    [Fact]
    public void Upgraded_talent_works_immediately_and_unlocks_the_next_one()
    {
        Assert.Equal(TalentSlotController.State.UpgradeableButNotPointsGiven, Slot(28).state);
        Assert.Equal(TalentSlotController.State.Default, Slot(31).state);
        // A double click opens the tooltip, too.
        TestInput.Click(Slot(28).button.Object);
        ClickTalent(28);
        TestInput.Click("UpgradeRankButton");
        Assert.Equal((1, "Rank 1 / 5"), (masteries.GetMasteryTalentPoint(Bow, 28), tab.tooltip.rank.Text));
        Assert.True(hero.talents.IsTalentExists(28));
        TestInput.Click("UpgradeToMaxButton");
        Assert.Equal((5, TalentSlotController.State.FullyUpgraded, false),
            (masteries.GetMasteryTalentPoint(Bow, 28), Slot(28).state, tab.tooltip.upgradeRankButton.Interactable));
        Assert.Equal(TalentSlotController.State.UpgradeableButNotPointsGiven, Slot(31).state);
        // A later click closes the tooltip.
        ClickTalent(28);
        Assert.False(tab.tooltip.Object.Active);
    }

    [Fact]
    public void Level_up_enables_the_upgrade_button_of_the_open_talent()
    {
        masteries.GetMastery(Bow).level = 1;
        tab.UpdateContents();
        ClickTalent(28);
        TestInput.Click("UpgradeRankButton");
        Assert.False(tab.tooltip.upgradeRankButton.Interactable);
        masteries.AddMasteryXp(masteries.GetMasteryNextLevelXp());
        Assert.True(tab.tooltip.upgradeRankButton.Interactable);
    }

    [Fact]
    public void Level_up_also_raises_the_displayed_hero_power()
    {
        ST.GameplayManager.CalculatePlayerPower();
        TestInput.Wait(0.1);
        tab.UpdateContents();
        masteries.AddMasteryXp(masteries.GetMasteryNextLevelXp());
        TestInput.Wait(0.1);
        Assert.EndsWith($" {ST.SaveManager.playerAccountData.totalMasteryPower:N0}", tab.totalMasteryHeroPower.Text);
    }

    [Fact]
    public void Player_can_spend_all_points_before_the_next_tutorial_step()
    {
        masteries.GetMastery(Bow).level = 3;
        tab.UpdateContents();
        ST.GameplayManager.StartMasteryTabTutorial();
        ClickInTutorial(tab.activeMasteryDetails.Transform);
        ClickInTutorial(tab.GetFirstAvailableTalentSlot()!);
        // The tutorial is still explaining the talent, but the button already works.
        ClickInTutorial(tab.tooltip.upgradeRankButton.Transform);
        Assert.Equal(2, masteries.GetMasteryAvailablePoints(Bow));

        TestInput.Wait(3);
        ClickTalent(28);
        TestInput.Click("UpgradeRankButton");
        TestInput.Click("UpgradeRankButton");
        Assert.Equal((0, false), (masteries.GetMasteryAvailablePoints(Bow), ST.TutorialManager.tutorialActive));
        ClickTalent(28);
        TestInput.Wait(0.1);
        Assert.Equal("MasteryTabTutorial4", ST.TutorialManager.activeTutorialKey);

        static void ClickInTutorial(Transform target)
        {
            TestInput.Wait(1);
            var rect = (RectTransform)target;
            TestInput.Click(rect.ToScreen(rect.Area.Center));
        }
    }

    [Fact]
    public void Removing_many_points_requires_a_confirmation()
    {
        foreach (var (id, points) in new[] { (28, 5), (31, 5), (29, 5) })
            masteries.GetTalentPoints()[id] = points;
        tab.UpdateContents();
        ClickTalent(29);
        // Removes only this point, because the remaining ones still unlock all other talents.
        TestInput.Click("RemovePointButton");
        Assert.Equal(14, masteries.GetMasteryPointsSpent(Bow));

        masteries.GetTalentPoints()[34] = 6;
        ClickTalent(28);
        TestInput.Click("RemovePointButton");
        TestInput.Wait(0.8);
        Assert.Equal(20, masteries.GetMasteryPointsSpent(Bow));
        TestInput.Click("ButtonContainer/StandardButton");
        TestInput.Wait(0.6);
        Assert.Equal(20, masteries.GetMasteryPointsSpent(Bow));
    }

    [Fact]
    public void Tooltip_fits_next_to_the_tree_in_a_wide_window()
    {
        Screen.Resize(1366, 768);
        TestInput.Wait(0.1);
        ClickTalent(28);
        TestInput.Wait(0.5);
        Rect tooltip = tab.tooltip.rect.ScreenArea, tree = tab._scrollRect.Viewport.ScreenArea;
        Screen.Resize(1080, 1920);
        Assert.True(tooltip.Min is { X: >= 0, Y: >= 0 } && tooltip.Max.Y <= 768 && tooltip.Max.X <= tree.Min.X, $"{tooltip} {tree}");
    }

    [Fact]
    public void All_masteries_fit_into_a_wide_window_without_scrolling()
    {
        TestInput.Click("AllMasteriesTab");
        Screen.Resize(1366, 768);
        TestInput.Wait(0.5);
        Rect cards = tab.masteryCardsContainer.ScreenArea, viewport = tab.masteryCardsContainer.GetInParents<ScrollView>()!.Viewport.ScreenArea;
        Screen.Resize(1080, 1920);
        Assert.True(cards.Height <= viewport.Height + 0.5f, $"{cards} {viewport}");
    }

    [Fact]
    public void Tooltip_is_hidden_while_its_talent_is_scrolled_out_of_view()
    {
        ClickTalent(28);
        Assert.True(tab.tooltip.Object.Active);
        tab._scrollRect.VerticalPosition = 0;
        TestInput.Wait(0.1);
        Assert.Equal((false, true), (tab.tooltip.Object.Active, tab.shouldShowTooltip));
        tab._scrollRect.VerticalPosition = 1;
        TestInput.Wait(0.1);
        Assert.True(tab.tooltip.Object.Active);
    }

    [Fact]
    public void Talents_of_discovered_masteries_can_be_viewed()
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

    /// <summary>The tutorial normally waits for a click on the tab of all masteries. If that tab is already open, such a click has no effect.</summary>
    [Fact]
    public void Tutorial_ends_even_if_the_player_has_already_opened_all_masteries()
    {
        ST.GameplayManager.StartMasteryTabTutorial();
        var tutorials = ST.TutorialManager;
        while (masteries.GetMasteryPointsSpent(Bow) == 0)
        {
            TestInput.Wait(1);
            TestInput.Click(tutorials.focusArea.ToScreen(tutorials.focusArea.Area.Center));
        }
        TestInput.Wait(1);
        TestInput.Click("AllMasteriesTab");
        TestInput.Wait(20);
        Assert.False(tutorials.tutorialActive);
    }

    private TalentSlotController Slot(int talent) => tab.talentSlots.Find(slot => slot.bindedTalentId == talent)!;

    private void ClickTalent(int talent)
    {
        TestInput.Click(Slot(talent).button.Object);
        TestInput.Wait(0.5);
    }
}
